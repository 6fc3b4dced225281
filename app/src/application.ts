import { versions } from 'node:process'
import { drawService } from './drawService'
import { config } from './utility/config'
import { appVersion, constants, is64Bit } from './utility/constants'
import { establishLastChanceExceptionHandlers } from './utility/exceptionHandlers'
import { globals } from './utility/globals'
import { setLocale } from './utility/i18n'
import { log, setLogLevel, setMaxLogSize } from './utility/log'
import { isRelease } from './utility/paths'
import { readTextTable } from './utility/textTables'

/** What the main process needs before anything else: settings, log, texts and handlers of last resort. */
export function initializeProcess(): void {
  log.info('========== Application starting ==========')
  log.info(`Version ${appVersion} (${is64Bit ? '64' : '32'}-bit)`)
  log.info(`Node ${versions.node}`)
  log.info(`V8 ${versions.v8}`)
  config.initialize()
  applyLogSettings()
  globals.locale = readLocale()
  log.info(`Locale is ${globals.locale}.`)
  setLocale(globals.locale, readTextTable(globals.locale))
  drawService.initialize((finish) => process.on('exit', finish))
  establishLastChanceExceptionHandlers()
}

function applyLogSettings(): void {
  const level = config.user.get('log.level', isRelease ? 'info' : 'debug')
  const maxSize = Number(config.user.get('log.maxSizeMB', 100))
  setLogLevel(level)
  setMaxLogSize(Number.isFinite(maxSize) ? maxSize : 100)
  globals.logLevel = `${level}`
  log.info(`Initial Log Level: ${level}`)
}

function readLocale(): string {
  const systemLocale = Intl.DateTimeFormat().resolvedOptions().locale
  return `${config.user.get('locale', systemLocale) ?? ''}` || constants.DEFAULT_LOCALE
}
