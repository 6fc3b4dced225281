import type { PageRequest, PageResponse, Routes } from './routes'
import type { Session } from './session'
import type { ShellWindow } from './shellWindow'

/** A file that a page gives out for saving. */
export interface Download {
  name: string
  /** MIME type. */
  type: string
  content: Buffer
  window: ShellWindow
  /**
   * Lets the user choose in the system's dialog where the file goes.
   * @returns false when the user chose nothing
   */
  save(suggestedName: string): Promise<boolean>
}

/** Decides what becomes of the files that pages give out. */
export class Downloads {
  private handler: (download: Download) => Promise<void> = async () => {}
  /** What takes the end of a running download, by the file's address. */
  private readonly endings = new Map<string, (written: boolean) => void>()

  constructor(
    private readonly session: Session,
    routes: Routes,
  ) {
    routes.add('download', (request) => this.receive(request))
    const addresses = new Map<string, string>()
    session.on('Browser.downloadWillBegin', ({ guid, url }) => addresses.set(guid, url))
    session.on('Browser.downloadProgress', ({ guid, state }) => {
      if (state === 'inProgress') return
      this.endings.get(addresses.get(guid) ?? '')?.(state === 'completed')
      addresses.delete(guid)
    })
  }

  /** @param handler the page keeps the file until its promise settles */
  onDownload(handler: (download: Download) => Promise<void>): void {
    this.handler = handler
  }

  async enable(): Promise<void> {
    await this.session.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true })
  }

  private async receive({ method, url, body, window }: PageRequest): Promise<PageResponse> {
    if (method !== 'POST' || !window) return { status: 403 }
    const { address = '', name = '', type = '' } = Object.fromEntries(url.searchParams)
    const save = (suggestedName: string) => this.save(window, address, suggestedName)
    await this.handler({ name, type, content: body, window, save })
    return {}
  }

  private async save(window: ShellWindow, address: string, suggestedName: string): Promise<boolean> {
    const ended = new Promise<boolean>((resolve) => this.endings.set(address, resolve))
    window.on('closed', () => this.endings.get(address)?.(false))
    await window.call('bridge-save-file', address, suggestedName)
    const written = await ended
    this.endings.delete(address)
    return written
  }
}
