import { extname } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { loadDiagramFromFile, readLimited } from '../diagramFiles'
import { Refusal } from '../rpc/errors'
import { type HostMethods, serve } from '../rpc/rpcRouter'
import type { ShellWindow } from '../runtime/shellWindow'
import { globals } from '../utility/globals'
import { log } from '../utility/log'
import { writeOutput } from '../utility/replaceFile'
import { asksAboutRows, askToSave, create, discard, type Host } from '../windows/editorWindow'
import { reportDamagedSettings } from '../windows/failure'
import type { KeptDiagram } from '../windows/handedDiagram'
import { closeModals, focusModal } from '../windows/modal'
import { getHandleText } from '../windows/window'
import { EditorPage } from './editorPage'
import { asOptions, type Options, requireText } from './parameters'

const MOBILE_CASEBOOKS = ['.ujbm', '.ruvm', '.wytm', '.qlom', '.pxam']

const shims = new WeakMap<ShellWindow, EditorShim>()

/** Lets a host drive a new window on the pipes of that name; the window and the pipes end together. */
export function initializeEditorShim(
  ipcResourceName: string,
  openInTurn: (open: () => Promise<ShellWindow>) => Promise<ShellWindow>,
): void {
  const host: Host = {
    ipcResourceName,
    onLeft: (diagram, reopen) => shim.goOn(follow(openInTurn(reopen)), diagram),
  }
  /** The window that the host drives now. */
  let current: Promise<ShellWindow>
  const end = async () => {
    shim.end()
    // The open calls are answered first.
    await setImmediate()
    transport.close()
  }
  const follow = (opening: Promise<ShellWindow>) => {
    current = opening
    const onEnd = () => current === opening && end()
    opening.then(
      (window) => {
        shims.set(window, shim)
        window.on('closing', () => shim.onClosing(window).catch(log.error))
        window.on('crashed', onEnd)
        window.on('closed', onEnd)
        log.debug(`Editor window listening on resource ${ipcResourceName}.`)
      },
      (error) => {
        log.error(`Failed to initialize EditorShim - API version ${globals.apiVersion}. ${error}`)
        return end()
      },
    )
    return opening
  }
  const shim = new EditorShim(follow(openInTurn(() => create(false, host))))
  const transport = serve(ipcResourceName, shim.methods, () => current.then(discard).catch(log.error))
}

/** The user has chosen in the Actions menu. */
export async function closeForHost(window: ShellWindow, save: boolean): Promise<void> {
  await shims.get(window)?.close(window, save, !save)
}

/** The endpoint of one editor window. */
class EditorShim {
  private page: EditorPage
  /** What the host has asked for, in case that its window goes on in another one. */
  private started?: [options: Options, withActions: boolean]
  private title?: string
  private readonly settings = new Map<string, unknown>()
  private queryUnsavedChanges = false
  /** The host's choice for the next closing only; none when the user closes. */
  private apiQueryUnsavedChanges?: boolean
  /** From the host's opening to the closing, also while the window is minimized. */
  private isOpen = false
  /** It is being decided whether the window closes. */
  private closing?: Promise<void>
  /** Those who have opened the window wait to hear whether the diagram is to be saved. */
  private readonly openers: { resolve(save: boolean): void; reject(error: Error): void }[] = []

  constructor(opening: Promise<ShellWindow>) {
    this.page = new EditorPage(opening)
  }

  readonly methods: HostMethods = {
    Startup: (options) => this.startup(asOptions(options)),
    OpenEditorWindow: (options) => this.open(asOptions(options)),
    CloseWindow: (query) => this.page.inTurn((window) => this.askToClose(window, query)),
    IsWindowOpen: () => this.page.inTurn(() => this.isOpen),

    Load: (diagram) => this.page.call('load', diagram as string),
    LoadFromFile: (path) => this.loadFromFile(requireText(path, 'filePath')),
    Store: (options) => this.page.call('store', asOptions(options)),
    StoreToFile: (path, options) => this.storeToFile(requireText(path, 'filePath'), asOptions(options)),
    GetFieldMeasurements: () => this.page.call('getFieldMeasurements'),
    ExportImage: (options) => this.exportImage(asOptions(options)),
    ExportToFile: (path, options) => this.exportToFile(requireText(path, 'filePath'), asOptions(options)),
    ExecuteCommand: (command, ...values) =>
      done(this.page.call('executeCommand', command as string, ...values)),
    Erase: () => done(this.page.call('erase')),
    Get: (name) => this.page.call('get', requireText(name, 'propertyName')),
    Set: (name, value) => this.set(requireText(name, 'propertyName'), value),
    IsDiagramDirty: () => this.page.call('isDirty'),
    IsDiagramEmpty: () => this.page.call('isEmpty'),
    LookupVINs: (vehicles) => this.page.call('lookupVINs', vehicles),
    AddShapesFromJSON: (text) => done(this.page.call('addShapes', text as string)),
  }

  private async startup({ queryUnsavedChanges, ...options }: Options): Promise<string> {
    const start: typeof this.started = [options, Boolean(queryUnsavedChanges)]
    await this.page.call('startup', ...start)
    this.started = start
    this.queryUnsavedChanges = Boolean(queryUnsavedChanges)
    globals.editorStarted = true
    return this.page.inTurn(getHandleText)
  }

  private async set(name: string, value: unknown): Promise<true> {
    await this.page.call('set', name, value)
    this.settings.set(name, value)
    return true
  }

  private open({ title, forceMaximize }: Options): Promise<boolean> {
    return new Promise((resolve, reject) => {
      const show = async (window: ShellWindow) => {
        globals.uiEnabled = this.isOpen = true
        this.openers.push({ resolve, reject })
        await (forceMaximize ? window.maximize() : window.show())
        await window.focus()
        reportDamagedSettings(window).catch(log.error)
      }
      if (title) this.title = String(title)
      this.page.call('setOpen', true, this.title).catch(reject)
      this.page.inTurn(show).catch(reject)
    })
  }

  /** A page that has crashed answers nothing any more. */
  end(): void {
    this.page.end()
    for (const { reject } of this.openers.splice(0)) reject(new Error('The editor has ended.'))
  }

  /** The user has left the window before anybody could ask him: another one goes on, and closes as it would have. */
  goOn(opening: Promise<ShellWindow>, { openRows }: KeptDiagram): void {
    this.page.end()
    const restored = opening.then((window) => this.restore(window))
    this.page = new EditorPage(restored)
    restored
      // Only in the window the user can correct typed measurements: the page asks him.
      .then((window) => (openRows ? window.show() : this.onClosing(window)))
      .catch(log.error)
  }

  private async restore(window: ShellWindow): Promise<ShellWindow> {
    const page = new EditorPage(Promise.resolve(window))
    if (this.started) await page.call('startup', ...this.started)
    for (const setting of this.settings) await page.call('set', ...setting).catch(log.error)
    if (this.started) await page.call('goOn')
    await page.call('setOpen', this.isOpen, this.title)
    return window
  }

  /** The reply goes out before the window closes. */
  private askToClose(window: ShellWindow, query: unknown): true {
    if (!this.isOpen) throw new Refusal()
    this.apiQueryUnsavedChanges = Boolean(query ?? this.queryUnsavedChanges)
    setImmediate()
      .then(() => window.close())
      .catch(log.error)
    return true
  }

  async onClosing(window: ShellWindow): Promise<void> {
    const choice = this.apiQueryUnsavedChanges
    const asks = choice ?? this.queryUnsavedChanges
    this.apiQueryUnsavedChanges = undefined
    if (!this.isOpen) return window.hide()
    if (this.closing && !asks) {
      // The host has decided: the question that is open needs no answer any more.
      await closeModals(window)
      await this.closing
    } else if (this.closing || focusModal(window)) return
    if (!this.isOpen) return
    this.closing = this.decide(window, asks, choice).finally(() => (this.closing = undefined))
    await this.closing
  }

  private async decide(window: ShellWindow, asks: boolean, choice?: boolean): Promise<void> {
    if (choice !== false && (await this.page.inTurn(asksAboutRows))) {
      this.apiQueryUnsavedChanges = choice
      return
    }
    const isDirty = await this.page.call('isDirty')
    if (asks && isDirty) await window.show()
    const answer = asks && isDirty ? await askToSave(window) : undefined
    if (answer !== 'stay') await this.close(window, answer ? answer === 'save' : isDirty, answer === 'close')
  }

  /** The window, its diagram and its pipes live on. */
  async close(window: ShellWindow, save: boolean, erase: boolean): Promise<void> {
    await window.hide()
    await this.page.call('setOpen', false).catch(log.error)
    if (erase) await this.page.call('erase').catch(log.error)
    this.isOpen = false
    for (const { resolve } of this.openers.splice(0)) resolve(save)
  }

  private loadFromFile(path: string): Promise<number> {
    return MOBILE_CASEBOOKS.includes(extname(path))
      ? this.page.callWith('loadMobileCasebook', async () => [(await readLimited(path)).toString('base64')])
      : this.page.callWith('load', async () => [await loadDiagramFromFile(path)])
  }

  private async storeToFile(path: string, options: Options): Promise<true> {
    const { text, revision } = await this.page.call('getText', options)
    if (text === undefined) throw new Error('The user is drawing: nothing was stored.')
    await writeOutput(path, text)
    return done(this.page.call('markStored', revision))
  }

  private exportImage(options: Options): Promise<string> {
    return this.page.call('exportImage', { includePrefix: false, ...options, captureDelay: -1 })
  }

  private async exportToFile(path: string, options: Options): Promise<true> {
    const format = options['format'] ?? (/^\.jpe?g$/i.test(extname(path)) ? 'image/jpeg' : 'image/png')
    await writeOutput(
      path,
      Buffer.from(await this.exportImage({ ...options, format, includePrefix: false }), 'base64'),
    )
    return true
  }
}

async function done(work: Promise<unknown>): Promise<true> {
  await work
  return true
}
