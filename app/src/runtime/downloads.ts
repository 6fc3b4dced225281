import type { PageRequest, PageResponse, Routes } from './routes'
import type { Session } from './session'
import type { ShellWindow } from './shellWindow'

export type SaveOutcome = 'written' | 'cancelled' | 'failed'

/** A file that a page gives out for saving. Its content stays in the page, whatever its size. */
export interface Download {
  name: string
  /** MIME type. */
  type: string
  window: ShellWindow
  /** Lets the user choose in the system's dialog where the file goes. */
  save(suggestedName: string): Promise<SaveOutcome>
}

/** Decides what becomes of the files that pages give out. */
export class Downloads {
  private handler = (download: Download) => download.save(download.name)
  /** What takes the end of a running download, by the file's address. */
  private readonly endings = new Map<string, (outcome: SaveOutcome) => void>()

  constructor(
    private readonly session: Session,
    routes: Routes,
  ) {
    routes.add('download', (request) => this.receive(request))
    const running = new Map<string, { url: string; reports: number[] }>()
    session.on('Browser.downloadWillBegin', ({ guid, url }) =>
      running.set(guid, { url, reports: [Date.now()] }),
    )
    session.on('Browser.downloadProgress', ({ guid, state }) => {
      const download = running.get(guid)
      download?.reports.push(Date.now())
      if (!download || state === 'inProgress') return
      running.delete(guid)
      this.endings.get(download.url)?.(state === 'completed' ? 'written' : whyUnwritten(download.reports))
    })
  }

  /** @param handler the page keeps the file until its promise settles */
  onDownload(handler: (download: Download) => Promise<SaveOutcome>): void {
    this.handler = handler
  }

  async enable(): Promise<void> {
    await this.session.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true })
  }

  private async receive({ method, body, window }: PageRequest): Promise<PageResponse> {
    if (method !== 'POST' || !window) return { status: 403 }
    const { address, name, type } = JSON.parse(body.toString())
    const save = (suggestedName: string) => this.save(window, `${address}`, suggestedName)
    const outcome = await this.handler({ name: `${name}`, type: `${type}`, window, save })
    return { body: JSON.stringify(outcome === 'written') }
  }

  private async save(window: ShellWindow, address: string, suggestedName: string): Promise<SaveOutcome> {
    const ended = new Promise<SaveOutcome>((resolve) => this.endings.set(address, resolve))
    try {
      await window.call('bridge-save-file', address, suggestedName)
      return await ended
    } finally {
      this.endings.delete(address)
    }
  }
}

/**
 * The browser reports a full disk in the same words as the button "Cancel". But it is silent while its dialog
 * is open: after "Cancel" its next report is the last one, after the choice of a file it is not.
 * @param reports the times of all reports on a download, the end included
 */
export function whyUnwritten(reports: number[]): SaveOutcome {
  const silences = reports.slice(1).map((time, index) => time - reports[index]!)
  return silences.at(-1) === Math.max(...silences) ? 'cancelled' : 'failed'
}
