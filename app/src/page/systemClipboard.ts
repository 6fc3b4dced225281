import type { ClipboardContent } from '../utility/remoteFunctions'
import { log } from './log'
import { asyncFunction } from './remote'

/** What the clipboard needs of the editor that it serves. */
export interface ClipboardEditor {
  get(name: string): unknown
  clipboardContentChanged(canPaste: boolean): void
  showExportImageOptionsDialog(
    target: 'clipboard',
    callback: (ok: boolean, options?: Record<string, unknown>) => void,
  ): void
  exportImage(
    options: Record<string, unknown>,
    onSuccess: (image: string) => void,
    onError: (error: unknown) => void,
  ): void
}

const countClipboardChanges = asyncFunction('countClipboardChanges')
const getClipboardImage = asyncFunction('getClipboardImage')
const getClipboardShapes = asyncFunction('getClipboardShapes')
const setClipboard = asyncFunction('setClipboard')

const POLL_INTERVAL = 500

/** The system's clipboard for the engine of this page. */
export class SystemClipboard {
  private poll?: ReturnType<typeof setInterval>
  private looking = new AbortController()
  /** Whether the editor takes it that there is something to paste. */
  private told = false
  private isDue = false

  /** @param getDocumentVersion the version of the shapes that the engine takes */
  constructor(private readonly getDocumentVersion: () => number) {}

  /**
   * The picture on the clipboard, else the shapes, else nothing. A picture that can't be read comes without
   * content: the editor says that of it.
   */
  async getContent(maxImportedImageSize: unknown): Promise<ClipboardContent | undefined> {
    const { hasImage, shapesVersion } = await asyncFunction('getClipboardState')()
    const maxSize = Number(maxImportedImageSize)
    const image = hasImage && (await getClipboardImage(Math.max(maxSize || 0, 0)).catch(log.error))
    if (image) return image
    if (shapesVersion === this.getDocumentVersion()) return getClipboardShapes()
    return hasImage ? { type: 'image', value: '' } : undefined
  }

  async setContent({ type, value }: ClipboardContent): Promise<void> {
    if (type === 'shapes' || type === 'image') await setClipboard({ type, value })
  }

  async canPaste(signal?: AbortSignal): Promise<boolean> {
    const { hasImage, shapesVersion } = await asyncFunction('getClipboardState', signal)()
    return hasImage || shapesVersion === this.getDocumentVersion()
  }

  /** Copies the drawing, or the view with this key, as a picture. */
  copyDrawing(editor: ClipboardEditor, viewKey?: unknown): void {
    const fail = (error: unknown) => log.error(`exportImage failure in copyDrawing handler: ${error}`)
    editor.showExportImageOptionsDialog('clipboard', (ok, options) => {
      if (!ok) return
      const exportOptions = { ...options, includePrefix: true, viewKey }
      editor.exportImage(
        exportOptions,
        (image) => {
          this.setContent({ type: 'image', value: image })
            .then(() => this.tell(editor))
            .catch(fail)
        },
        fail,
      )
    })
  }

  /** Tells the editor whether there is something to paste. */
  async tell(editor: ClipboardEditor): Promise<void> {
    this.isDue = true
    await this.tellChange(editor)
  }

  /**
   * Tells the editor only what is new to it, or what it was to hear anyway: with each word of ours it begins anew to
   * place what is pasted.
   * @returns whether there is something to paste, and the editor took it that there was nothing
   */
  async tellChange(editor: ClipboardEditor): Promise<boolean> {
    const canPaste = await this.look()
    if (canPaste === undefined || (canPaste === this.told && !this.isDue)) return false
    const isNews = canPaste && !this.told
    this.isDue = false
    this.told = canPaste
    editor.clipboardContentChanged(canPaste)
    return isNews
  }

  /** An older look is given up: what has been copied may never come. It then tells nothing. */
  private async look(): Promise<boolean | undefined> {
    this.looking.abort()
    const { signal } = (this.looking = new AbortController())
    try {
      const canPaste = await this.canPaste(signal)
      return signal.aborted ? undefined : canPaste
    } catch (error) {
      if (signal.aborted) return undefined
      throw error
    }
  }

  onEditorFocus(): void {
    clearInterval(this.poll)
    this.poll = undefined
  }

  /** Watches the clipboard while the window is in the background and visible. */
  async onEditorBlur(win: Window, onClipboardStateChange: (canPaste: boolean) => void): Promise<void> {
    this.onEditorFocus()
    let known: boolean | undefined
    let changesRead: number | undefined
    let isLooking = false
    const look = async () => {
      if (win.document.visibilityState !== 'visible') return clearInterval(poll)
      if (isLooking) return
      isLooking = true
      await compare().finally(() => (isLooking = false))
    }
    const compare = async () => {
      // Reading what another program has copied can take a good part of a second.
      const changes = await countClipboardChanges()
      if (typeof changes === 'number' && changes === changesRead) return
      changesRead = changes
      const canPaste = await this.canPaste()
      if (this.poll === poll && known !== undefined && canPaste !== known)
        onClipboardStateChange((this.told = canPaste))
      known = canPaste
    }
    const poll = setInterval(() => look().catch(log.error), POLL_INTERVAL)
    this.poll = poll
    await look()
  }
}
