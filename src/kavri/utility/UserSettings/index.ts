import { kavri } from '../../kavri'
import * as UserSettings from './settings'

export type { SettingItem, SettingName, SettingValues } from './items'
export * from './settings'
export { UserSettings }

declare module '../../kavri' {
  interface Kavri {
    UserSettings: typeof UserSettings
  }
}

kavri.UserSettings = UserSettings
