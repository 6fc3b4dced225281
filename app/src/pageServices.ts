/*
 * Registers by name the functions that a page can call in the main process. Each entry pairs the
 * name with one guard per argument and a handler; handlers given to windowFunction get a window
 * ahead of the page's values. The entries are grouped into state, dialogs, window and clipboard,
 * and offerPageServices registers them all. The handlers mostly pass their arguments on to other
 * modules, while the clipboard ones also shape the answers that the page's SystemClipboard works
 * with.
 */
import type { FileState } from './runtime/bridge'
import type { Browser } from './runtime/browser'
import type { ScaledPage } from './runtime/printWindow'
import { fitImage, shapesOf, shapesVersion } from './utility/clipboardContent'
import { config } from './utility/config'
import { exitCodes } from './utility/constants'
import { exit } from './utility/exit'
import { globals, isGlobalName, setProperty } from './utility/globals'
import { getLogFileName, type LogLevel, log, logLevels } from './utility/log'
import { readLastLines } from './utility/logTail'
import { openExternal, showInFolder } from './utility/openOutside'
import { remoteFunction, windowFunction } from './utility/remote'
import type {
  ClipboardContent,
  MessageBoxOptions,
  OpenDialogOptions,
  StoreName,
} from './utility/remoteFunctions'
import { findUserPaper } from './utility/userPaper'
import { answerDialog, dialogIn, lookAnew, showErrorBox, showMessageBox } from './windows/dialog'
import { askToSave } from './windows/editorWindow'
import {
  failWindow,
  reportDamagedSettings,
  reportRefusedSetting,
  showUnhandledError,
} from './windows/failure'
import { findCaseFolders, isFolder, listFolders, makeFolder, showOpenDialog } from './windows/fileDialog'
import type { KeptDiagram } from './windows/handedDiagram'
import { isUnsaved } from './windows/keptDiagram'
import { getHandleText } from './windows/window'

const isText = (value: unknown): value is string => typeof value === 'string'
const isFlag = (value: unknown): value is boolean => typeof value === 'boolean'
/**
 * Number.isFinite converts nothing, so '5' fails just as NaN and Infinity do.
 */
const isNumber = (value: unknown): value is number => Number.isFinite(value)
const isAnything = (_value: unknown): _value is unknown => true
/**
 * typeof null is 'object' too, hence the second test. Arrays pass.
 */
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/**
 * The accepted names are used as keys of config, so a new store has to be added here as well.
 */
const isStoreName = (value: unknown): value is StoreName =>
  value === 'app' || value === 'user' || value === 'window'
const isLogLevel = (value: unknown): value is LogLevel => logLevels.includes(value as LogLevel)
/**
 * Undefined passes because a page may ask for the exit without giving a code.
 */
const isExitCode = (value: unknown): value is number | undefined =>
  value === undefined || Object.values<unknown>(exitCodes).includes(value)

/**
 * The order matters: every() may only be called once the value is known to be an array.
 */
const isMessageBox = (value: unknown): value is MessageBoxOptions =>
  isRecord(value) &&
  isText(value['message']) &&
  Array.isArray(value['buttons']) &&
  value['buttons'].every(isText)
/**
 * A missing path gives 'undefined' and passes; null gives 'object' and fails.
 */
const isOpenDialog = (value: unknown): value is OpenDialogOptions =>
  isRecord(value) && ['undefined', 'string'].includes(typeof value['defaultPath'])
/**
 * Null is a valid answer of its own here; anything else needs both numbers.
 */
const isFileState = (value: unknown): value is FileState | null =>
  value === null || (isRecord(value) && isNumber(value['size']) && isNumber(value['changed']))
const isPage = (value: unknown): value is ScaledPage | null =>
  value === null || (isRecord(value) && isNumber(value['width']) && isNumber(value['height']))
const isContent = (value: unknown): value is ClipboardContent => isRecord(value) && isText(value['value'])

const isDiagramState = (value: unknown): value is Pick<KeptDiagram, 'isUnsaved' | 'file'> =>
  isRecord(value) && isFlag(value['isUnsaved']) && isRecord(value['file'])

/** Offers pages the functions of the main process: this list is all that they can reach. */
export function offerPageServices({
  clipboard,
  printWindow,
}: Pick<Browser, 'clipboard' | 'printWindow'>): void {
  offerState()
  offerDialogs()
  offerWindow()
  offerClipboard(clipboard)
  remoteFunction('findUserPaper', [], findUserPaper)
  // Called through printWindow rather than handed over as a bare function, so that prepare keeps
  // its this.
  remoteFunction('preparePrintWindow', [isPage], (page) => printWindow.prepare(page))
}

function offerState(): void {
  // Looked up at each call, so the page gets the present value and not the one at registration.
  remoteFunction('getProperty', [isGlobalName], (name) => globals[name])
  remoteFunction('setProperty', [isGlobalName, isAnything], setProperty)
  remoteFunction('getSetting', [isStoreName, isText], (store, key) => config[store].get(key))
  // Takes a window, unlike getSetting, because damaged settings are reported in it.
  windowFunction('setSetting', [isStoreName, isText, isAnything], (window, store, key, value) => {
    config[store].set(key, value)
    // Not awaited: the page's call doesn't wait for the report, and a failure of the report goes
    // to the log instead of to the page.
    reportDamagedSettings(window).catch(log.error)
  })
  // The level picks the method of log, so the guard must let through nothing but the known levels.
  remoteFunction('writeLog', [isLogLevel, isText], (level, text) => log[level](text))
  remoteFunction('getLogTail', [isNumber], (lines) => readLastLines(getLogFileName(), lines))
  remoteFunction('showLogFile', [], () => showInFolder(getLogFileName()))
  remoteFunction('openExternal', [isText], openExternal)
  remoteFunction('exit', [isExitCode], exit)
}

function offerDialogs(): void {
  windowFunction('showErrorBox', [isText, isText], (window, title, content) =>
    showErrorBox(title, content, window),
  )
  windowFunction('showMessageBox', [isMessageBox], (window, options) => showMessageBox(options, window))
  // Differs from showMessageBox only in the result: the response alone instead of the whole
  // answer.
  windowFunction(
    'showMessageBoxSync',
    [isMessageBox],
    async (window, options) => (await showMessageBox(options, window)).response,
  )
  windowFunction('showOpenDialog', [isOpenDialog], (window, options) => showOpenDialog(options, window))
  windowFunction('answerDialog', [isAnything], answerDialog)
  // Only a dialog may look around on the disk.
  windowFunction('listFolders', [isText, isFlag], (window, path, orAbove) =>
    listFolders(path, orAbove, lookAnew(window)),
  )
  windowFunction('makeFolder', [isText, isText], (window, folder, name) =>
    makeFolder(folder, name, lookAnew(window)),
  )
  // The three guarded values go on to save() in their order. A dialog without a writer saves
  // nothing, and the page gets undefined.
  windowFunction('saveFile', [isText, isText, isFileState], (window, ...choice) =>
    dialogIn(window).writer?.save(window, ...choice),
  )
  windowFunction('giveUpSaving', [], (window) => dialogIn(window).writer?.giveUp())
  windowFunction('askToSave', [], askToSave)
  windowFunction('showUnhandledError', [isText, isText], (window, title, stack) =>
    showUnhandledError(title, stack, window),
  )
  // These three need no window, since they only answer questions about what is passed in.
  remoteFunction('isFolder', [isText], isFolder)
  remoteFunction('findCaseFolders', [isText], findCaseFolders)
  remoteFunction('isUnsaved', [isDiagramState], isUnsaved)
  windowFunction('reportRefusedSetting', [isText, isText], reportRefusedSetting)
  windowFunction('failPage', [isText, isText], failWindow)
}

function offerWindow(): void {
  windowFunction('show', [], (window) => window.show())
  windowFunction('hide', [], (window) => window.hide())
  windowFunction('close', [], (window) => window.close())
  windowFunction('focus', [], (window) => window.focus())
  windowFunction('maximize', [], (window) => window.maximize())
  windowFunction('destroy', [], (window) => window.destroy())
  // The position is dropped: bounds of 800 by 600 at any place give [800, 600].
  windowFunction('getSize', [], async (window) => {
    const { width, height } = await window.getBounds()
    return [width, height] as [number, number]
  })
  windowFunction('setSize', [isNumber, isNumber], (window, width, height) =>
    window.setBounds({ width, height }),
  )
  windowFunction('setMinimumSize', [isNumber, isNumber], (window, width, height) =>
    window.setMinimumSize(width, height),
  )
  windowFunction('isVisible', [], (window) => window.isVisible())
  // A constant answer, the same for each window.
  windowFunction('isMenuBarVisible', [], () => false)
  windowFunction('isDestroyed', [], (window) => window.isDestroyed())
  windowFunction('getNativeWindowHandle', [], getHandleText)
}

function offerClipboard(clipboard: Browser['clipboard']): void {
  // A page that watches the clipboard asks for this first and skips reading the content while the
  // number stays the same.
  remoteFunction('countClipboardChanges', [], () => clipboard.countChanges())
  remoteFunction('getClipboardState', [], async () => {
    // Both are read at the same time to keep the wait short; if either fails, the whole call
    // fails.
    const [hasImage, html] = await Promise.all([clipboard.hasImage(), clipboard.readHtml()])
    return { hasImage, shapesVersion: shapesVersion(html) }
  })
  remoteFunction('getClipboardImage', [isNumber], async (maxSize): Promise<ClipboardContent | undefined> => {
    // The size is known only once the picture has been found, so the limit is applied in a
    // callback that readImage calls with it.
    const image = await clipboard.readImage((size) => fitImage(size, maxSize))
    // A data URL of 32 characters counts as no picture, one of 33 is returned. On undefined the
    // page goes on to the shapes.
    if (!image || image.dataUrl.length <= 32) return undefined
    const { dataUrl, width, height } = image
    return { type: 'image', value: dataUrl, width, height, preserveSize: true }
  })
  remoteFunction('getClipboardShapes', [], async (): Promise<ClipboardContent | undefined> => {
    // Read anew, as the clipboard may have changed since the page asked for its state; without
    // shapes in the HTML the answer is undefined.
    const html = await clipboard.readHtml()
    return shapesVersion(html) === undefined ? undefined : { type: 'shapes', value: shapesOf(html) }
  })
  remoteFunction('setClipboard', [isContent], ({ type, value }) => {
    // Shapes travel as HTML, which is where getClipboardState and getClipboardShapes look for
    // them.
    if (type === 'shapes') return clipboard.writeHtml(value)
    if (type === 'image') return clipboard.writeImage(value)
    // Whatever is neither shapes nor an image is written as plain text.
    return clipboard.writeText(value)
  })
}
