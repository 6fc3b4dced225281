import { ORIGIN, type Routes } from './routes'
import type { Connection, Session } from './session'

export interface Size {
  width: number
  height: number
}

export interface ClipboardImage extends Size {
  /** The picture as PNG. */
  dataUrl: string
}

const PATH = '/clipboard'
/** How often a read begins anew because somebody copies in the middle of it. */
const READS = 5

/**
 * The system clipboard. A page that nobody sees reads and writes it, so that it can be used whichever window
 * has the focus. The page lives in the browser, which must have opened a window before.
 */
export class Clipboard {
  private page?: Promise<Session>

  constructor(
    private readonly connection: Connection,
    routes: Routes,
  ) {
    routes.add(PATH.slice(1), () => ({ type: 'text/html', body: '<!doctype html><title>Clipboard</title>' }))
  }

  /** Grows whenever the content changes; nothing where the browser doesn't tell. */
  countChanges(): Promise<number | undefined> {
    return this.run(countChanges)
  }

  hasImage(): Promise<boolean> {
    return this.run(hasImage)
  }

  /** The clipboard's HTML as its owner wrote it; empty when there is none. */
  readHtml(): Promise<string> {
    return this.read(readHtml)
  }

  /** @param resize gives the size in which a picture of this size is wanted */
  async readImage(resize: (size: Size) => Size): Promise<ClipboardImage | undefined> {
    const size = await this.read(openImage)
    if (!size) return undefined
    const wanted = resize(size)
    return { ...wanted, dataUrl: await this.run(encodeImage, wanted) }
  }

  writeHtml(html: string): Promise<void> {
    return this.run(writeText, 'text/html', html)
  }

  writeText(text: string): Promise<void> {
    return this.run(writeText, 'text/plain', text)
  }

  writeImage(dataUrl: string): Promise<void> {
    return this.run(writeImage, dataUrl)
  }

  /** What was listed can't be had any more once the content has changed: then the new one is read. */
  private async read<R>(f: () => R): Promise<Awaited<R>> {
    for (let reads = 1; ; reads++) {
      try {
        return await this.run(f)
      } catch (error) {
        if (reads === READS || !`${error}`.includes('InvalidStateError')) throw error
      }
    }
  }

  private async run<A extends unknown[], R>(f: (...values: A) => R, ...values: A): Promise<Awaited<R>> {
    this.page ??= this.openPage().catch((error) => {
      this.page = undefined
      throw error
    })
    const page = await this.page
    return (await page.evaluate(`(${f})(...${JSON.stringify(values)})`)) as Awaited<R>
  }

  private async openPage(): Promise<Session> {
    const { browser } = this.connection
    for (const name of ['clipboard-read', 'clipboard-write'])
      await browser.send('Browser.setPermission', {
        permission: { name, allowWithoutSanitization: true },
        setting: 'granted',
        origin: ORIGIN,
      })
    const { targetId } = await browser.send('Target.createTarget', { url: ORIGIN + PATH, hidden: true })
    const page = await this.connection.attach(targetId)
    page.on('Inspector.targetCrashed', () => {
      this.page = undefined
      browser.send('Target.closeTarget', { targetId }).catch(() => {})
    })
    const loaded = new Promise<void>((resolve) => page.on('Page.loadEventFired', () => resolve()))
    await page.send('Page.enable')
    await page.send('Emulation.setFocusEmulationEnabled', { enabled: true })
    if ((await page.evaluate('location.href + document.readyState')) !== `${ORIGIN + PATH}complete`)
      await loaded
    return page
  }
}

// The functions below run in the page, each by itself: they see nothing of this module.

function countChanges(): number | undefined {
  const clipboard: EventTarget & { changes?: number } = navigator.clipboard
  if (clipboard.changes === undefined && 'onclipboardchange' in navigator.clipboard) {
    clipboard.changes = 0
    clipboard.addEventListener('clipboardchange', () => clipboard.changes!++)
  }
  return clipboard.changes
}

async function hasImage(): Promise<boolean> {
  const items = await navigator.clipboard.read()
  return items.some(({ types }) => types.includes('image/png'))
}

async function readHtml(): Promise<string> {
  const options = { unsanitized: ['text/html'] }
  const items = await (navigator.clipboard.read as (options: object) => Promise<ClipboardItem[]>)(options)
  const item = items.find(({ types }) => types.includes('text/html'))
  return item ? (await item.getType('text/html')).text() : ''
}

async function openImage(): Promise<Size | undefined> {
  const items = await navigator.clipboard.read()
  const item = items.find(({ types }) => types.includes('image/png'))
  if (!item) return undefined
  const file = await item.getType('image/png')
  const { width, height } = await createImageBitmap(file)
  Object.assign(globalThis, { clipboardImage: { file, width, height } })
  return { width, height }
}

async function encodeImage({ width, height }: Size): Promise<string> {
  const image = (globalThis as unknown as { clipboardImage: Size & { file: Blob } }).clipboardImage
  Object.assign(globalThis, { clipboardImage: undefined })
  let { file } = image
  if (width !== image.width || height !== image.height) {
    const canvas = new OffscreenCanvas(width, height)
    const options = { resizeWidth: width, resizeHeight: height, resizeQuality: 'high' } as const
    canvas.getContext('2d')!.drawImage(await createImageBitmap(file, options), 0, 0)
    file = await canvas.convertToBlob({ type: 'image/png' })
  }
  return new Promise((resolve) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.readAsDataURL(file)
  })
}

/** The newer interface for writing changes the letter case of attributes. */
function writeText(type: string, text: string): void {
  const write = (event: ClipboardEvent) => {
    event.preventDefault()
    event.clipboardData!.setData(type, text)
  }
  document.addEventListener('copy', write, { once: true })
  if (!document.execCommand('copy')) throw new Error('The clipboard refused the text.')
}

async function writeImage(dataUrl: string): Promise<void> {
  const bytes = Uint8Array.from(atob(dataUrl.slice(dataUrl.indexOf(',') + 1)), (char) => char.charCodeAt(0))
  const image = await createImageBitmap(new Blob([bytes]))
  const canvas = new OffscreenCanvas(image.width, image.height)
  canvas.getContext('2d')!.drawImage(image, 0, 0)
  const file = await canvas.convertToBlob({ type: 'image/png' })
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': file })])
}
