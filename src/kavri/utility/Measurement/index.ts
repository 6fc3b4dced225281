import { kavri } from '../../kavri'
import * as Measurement from './operations'

export * from './operations'
export { Measurement }

declare module '../../kavri' {
  interface Kavri {
    Measurement: typeof Measurement
  }
}

kavri.Measurement = Measurement
