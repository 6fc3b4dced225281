import { config } from '../utility/config'
import { messageOf } from '../utility/configFile'
import { globals } from '../utility/globals'
import { log } from '../utility/log'

/** Puts the stored choice of the template folder into force. */
export function initialize(): void {
  try {
    const custom = config.user.get('templates.custom') === true
    const location = config.user.get('templates.location')
    globals.templates = {
      custom,
      location: custom && typeof location === 'string' ? location : null,
      enableManagement: config.user.get('templates.enableManagement') === true,
    }
  } catch (error) {
    log.error(`Unable to apply the initial template configuration: ${messageOf(error)}`)
  }
}
