import { EventEmitter, once } from 'node:events'
import type { Browser } from '../runtime/browser'
import { type Bounds, type ShellWindow, WindowClosed, type WindowOptions } from '../runtime/shellWindow'
import { config } from '../utility/config'
import { log } from '../utility/log'
import {
  bringOntoDisplay,
  centreOn,
  fitOnto,
  isComplete,
  nearestDisplay,
  readBounds,
  type WindowState,
} from './geometry'
import { holdParent } from './modal'
import { getPageStart } from './pageStart'

export interface CreateOptions {
  /** File of the window's page in the folder "pages", with its query. */
  page: string
  /** Given to the page. */
  data?: unknown
  parent?: ShellWindow
  /** The parent takes no input while the window is open. */
  modal?: boolean
  /** The window holds work of its own, and stays when its parent goes. */
  outlivesParent?: boolean
  width?: number
  height?: number
  x?: number
  y?: number
  useContentSize?: boolean
  maximized?: boolean
  /** Where the window file keeps this window's place. */
  geometrySection?: string
  asksBeforeClosing?: boolean
  /** False for a window that nobody is to see. Others appear with their content, where the platform can do that. */
  show?: boolean
}

/** What this module needs of the browser. */
export type WindowMaker = Pick<Browser, 'openWindow' | 'getDisplays' | 'getPointer'> & {
  clipboard: Pick<Browser['clipboard'], 'writeText'>
}

const windows: ShellWindow[] = []
/** Where the last window stood that has gone. */
let lastPlace: Promise<Bounds | undefined> = Promise.resolve(undefined)
let session: WindowMaker | undefined

/** Gives the browser that makes all windows from now on. */
export function establishSession(maker: WindowMaker): void {
  session = maker
}

export const hasSession = () => session !== undefined

export function getSession(): WindowMaker {
  if (!session) throw new Error('No window can be opened yet.')
  return session
}

/** The open windows, oldest first. */
export function getWindowReferences(): readonly ShellWindow[] {
  return windows
}

const openings = new Set<Promise<ShellWindow>>()

/** Ends when no window is on its way any more. */
export const awaitOpenings = () => Promise.allSettled(openings)

const opened = new EventEmitter()

/** Ends when a window opens. */
export const nextWindow = () => once(opened, 'window')

/** What is being decided about windows that ask before they close. */
const decisions = new WeakMap<ShellWindow, Promise<void>>()

/** @param decide closes the window, unless its user keeps it */
export function decideOnClosing(window: ShellWindow, decide: () => Promise<void>): void {
  window.on('closing', () => void decisions.set(window, decide().catch(log.error)))
}

/** Ends when the window has closed, or stays. */
export async function closeOrKeep(window: ShellWindow): Promise<void> {
  await window.close()
  await decisions.get(window)
}

export async function create(options: CreateOptions): Promise<ShellWindow> {
  const { geometrySection, parent, modal, outlivesParent, show } = options
  const windowOptions = toWindowOptions(options)
  const opening = windowOptions.then((complete) => {
    // It would close at once.
    if (parent?.isDestroyed()) throw new WindowClosed()
    return getSession().openWindow(complete)
  })
  openings.add(opening)
  const forget = () => void openings.delete(opening)
  opening.then(forget, forget)
  // A window takes its time to open: what is typed for it meanwhile must not go into the drawing.
  if (parent && modal) holdParent(parent, opening, outlivesParent)
  const window = await opening
  init(window)
  if (parent?.isDestroyed()) {
    await window.destroy()
    throw new WindowClosed()
  }
  if (show === false) await window.hide()
  if (geometrySection) {
    keepGeometry(window, geometrySection)
    await bringIntoView(window, await windowOptions, geometrySection)
  }
  // To be maximized, it may have been shown.
  if (show === false) await window.hide()
  else log.debug('Window shown.')
  return window
}

/** The handle's bytes from the most significant one, without leading zero bytes. */
export async function getHandleText(window: ShellWindow): Promise<string> {
  return Buffer.from(await window.getNativeWindowHandle())
    .reverse()
    .toString('hex')
    .replace(/^(00)+/, '')
}

/** What every window needs: a place in the list and a page that stays where it is. */
function init(window: ShellWindow): void {
  windows.push(window)
  opened.emit('window')
  window.on('closed', () => {
    windows.splice(windows.indexOf(window), 1)
    lastPlace = window.getBounds().catch(() => undefined)
  })
  window.on('navigationBlocked', () => log.info('will-navigate blocked'))
}

export async function toWindowOptions(options: CreateOptions): Promise<WindowOptions> {
  const { page, data, parent, geometrySection, useContentSize, asksBeforeClosing, show = true } = options
  const { width = 800, height = 600, x, y, maximized = false } = options
  const state = restoreGeometry(geometrySection, { bounds: { x, y, width, height }, maximized })
  let bounds = {
    ...state.bounds,
    width: state.bounds?.width ?? width,
    height: state.bounds?.height ?? height,
  }
  const behind = parent ?? (geometrySection ? undefined : windows.find((one) => !one.isDestroyed()))
  const around = behind || geometrySection ? await behind?.getBounds() : await lastPlace
  if (around && !isComplete(bounds))
    bounds = fitOnto(centreOn(around, bounds), await getSession().getDisplays())
  const maximizeOnStartup = geometrySection !== undefined && config.window.get('maximizeOnStartup') === true
  return {
    path: `/app/dist/pages/${page}`,
    bounds,
    useContentSize,
    parent,
    asksBeforeClosing,
    appearsDrawn: show,
    maximized: maximizeOnStartup || state.maximized === true,
    start: getPageStart(data),
  }
}

function restoreGeometry(section: string | undefined, defaults: WindowState): WindowState {
  const saved = section === undefined ? undefined : config.window.get(section)
  if (typeof saved !== 'object' || saved === null) return defaults
  const { bounds, maximized } = saved as WindowState
  return { bounds: readBounds(bounds) ?? defaults.bounds, maximized }
}

/** Displays come and go between two runs; only an open window can tell which there are. */
async function bringIntoView(window: ShellWindow, options: WindowOptions, section: string): Promise<void> {
  const { bounds: wanted, maximized } = options
  const displays = await getSession().getDisplays()
  if (!isComplete(wanted)) {
    if (maximized) return
    const bounds = await window.getBounds()
    await window.setBounds(fitOnto(centreOn(nearestDisplay(bounds, displays) ?? bounds, bounds), displays))
    return
  }
  const visible = bringOntoDisplay(wanted, displays)
  if (visible === wanted) {
    log.debug(`Window size and retrieved from window config section ${section}.`)
    return
  }
  await window.setBounds(visible)
  if (maximized) await window.maximize()
}

function keepGeometry(window: ShellWindow, section: string): void {
  const save = (key: string, value: unknown, what: string) => {
    try {
      config.window.set(`${section}.${key}`, value)
      log.debug(`Window ${what} updated in window config section ${section}.`)
    } catch (error) {
      log.error(error)
    }
  }
  window.on('placed', (bounds) => save('bounds', bounds, 'size and position'))
  window.on('maximized', (maximized) => save('maximized', maximized, 'maximized state'))
}
