import { drawService } from '../drawService'
import { startData } from '../runtime/bridge'
import type { Globals } from '../utility/globals'
import { getLocale, i18n, setLocale } from '../utility/i18n'
import type { StoreName } from '../utility/remoteFunctions'
import type { PageStart } from '../windows/pageStart'
import { endPage, establishLastChanceExceptionHandlers } from './exceptionHandlers'
import { log } from './log'
import { asyncFunction, syncFunction } from './remote'

/** Version, folders, computer and user: the page has them from its first moment. */
export const utility = startData as PageStart

const getProperty = syncFunction('getProperty')
const setProperty = syncFunction('setProperty')

/** State of the main process; each use asks there. */
export const globals = new Proxy({} as Globals, {
  get: (_, name) => getProperty(name as keyof Globals),
  set: (_, name, value) => {
    setProperty(name as keyof Globals, value)
    return true
  },
})

const getSetting = syncFunction('getSetting')
const setSetting = syncFunction('setSetting')

const store = (name: StoreName) => ({
  get(key: string, defaultValue?: unknown): unknown {
    const value = getSetting(name, key)
    return value === undefined ? defaultValue : value
  },
  has: (key: string) => getSetting(name, key) !== undefined,
  set: (key: string, value: unknown) => setSetting(name, key, value),
})

/** The settings files; the main process reads and writes them. */
export const config = { app: store('app'), user: store('user'), window: store('window') }

/** Operations on the page's own window. */
export const thisWindow = {
  show: syncFunction('show'),
  hide: syncFunction('hide'),
  close: syncFunction('close'),
  destroy: syncFunction('destroy'),
  focus: syncFunction('focus'),
  maximize: syncFunction('maximize'),
  getSize: syncFunction('getSize'),
  setSize: syncFunction('setSize'),
  setMinimumSize: syncFunction('setMinimumSize'),
  setTitle: (title: string) => {
    document.title = title
  },
  isVisible: syncFunction('isVisible'),
  isMenuBarVisible: syncFunction('isMenuBarVisible'),
  isDestroyed: syncFunction('isDestroyed'),
  getNativeWindowHandle: syncFunction('getNativeWindowHandle'),
}

export const dialog = {
  showErrorBox: syncFunction('showErrorBox'),
  showMessageBox: asyncFunction('showMessageBox'),
  showMessageBoxSync: syncFunction('showMessageBoxSync'),
}

/** Ends the whole program at once. */
export const exit = syncFunction('exit')

/** Every page calls this before anything else. */
export function initializeProcess(): void {
  try {
    log.info(`Renderer process of ${location.pathname} starting`)
    setLocale(utility.locale, utility.texts)
    drawService.initialize((finish) => window.addEventListener('pagehide', finish))
    establishLastChanceExceptionHandlers()
  } catch (error) {
    endPage(error, i18n('The page could not start.'))
  }
}

export function setLanguageDirection(): void {
  document.documentElement.lang = getLocale()
  document.documentElement.dir = getLocale().startsWith('ar') ? 'rtl' : 'ltr'
}

/** A link that leads out of the program opens in the system's browser. */
export const openExternal = asyncFunction('openExternal')

export { send } from './remote'
export { drawService, i18n, log }
