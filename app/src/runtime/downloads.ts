import { mkdirSync, rmSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { SavedFile, Saving } from './bridge'
import type { PageRequest, PageResponse, Routes } from './routes'
import type { Session } from './session'
import type { ShellWindow } from './shellWindow'

/** A file that a page gives out for saving. Its content stays in the page, whatever its size. */
export interface Download extends Pick<Saving, 'name' | 'folder' | 'state'> {
  /** MIME type. */
  type: string
  window: ShellWindow
  /**
   * Lets the user choose in the browser's dialog where the file goes. Fails when it can't be written there.
   * @returns nothing after "Cancel"
   */
  save(suggestedName: string): Promise<SavedFile | undefined>
  /** The content; only where the browser's dialog is of no use. */
  read(): Promise<Buffer>
}

type Handler = (download: Download) => Promise<SavedFile | undefined>

interface Ending {
  /** Absent when nothing was written. */
  path?: string
  reports: number[]
}

/** On Linux the browser's dialog replaces a file without a question. */
export const hasSaveDialog = process.platform !== 'linux'

/** Decides what becomes of the files that pages give out. */
export class Downloads {
  private handler: Handler = (download) => download.save(download.name)
  /** What takes the end of a running download, by the file's address. */
  private readonly endings = new Map<string, (ending: Ending) => void>()
  private readonly folder: string

  /** @param profile the browser's own folder */
  constructor(
    private readonly session: Session,
    routes: Routes,
    profile: string,
  ) {
    this.folder = join(profile, 'Saved')
    routes.add('download', (request) => this.receive(request))
    const running = new Map<string, { url: string; reports: number[] }>()
    session.on('Browser.downloadWillBegin', ({ guid, url }) =>
      running.set(guid, { url, reports: [Date.now()] }),
    )
    session.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
      const download = running.get(guid)
      download?.reports.push(Date.now())
      if (!download || state === 'inProgress') return
      running.delete(guid)
      // Older browsers don't tell the path.
      const path = state === 'completed' ? (filePath ?? join(this.folder, guid)) : undefined
      this.endings.get(download.url)?.({ path, reports: download.reports })
    })
  }

  /** @param handler answers where the file was written; the page keeps the file until then */
  onDownload(handler: Handler): void {
    this.handler = handler
  }

  async enable(): Promise<void> {
    const eventsEnabled = true
    if (hasSaveDialog) {
      await this.session.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled })
      return
    }
    mkdirSync(this.folder)
    const own = { behavior: 'allowAndName', downloadPath: this.folder } as const
    await this.session.send('Browser.setDownloadBehavior', { ...own, eventsEnabled })
  }

  private async receive({ method, body, window }: PageRequest): Promise<PageResponse> {
    if (method !== 'POST' || !window) return { status: 403 }
    const { address, name, type, folder, state } = JSON.parse(body.toString())
    const download = (suggestedName: string) => this.download(window, `${address}`, suggestedName)
    const saved = await this.handler({
      name: `${name}`,
      type: `${type}`,
      folder,
      state,
      window,
      async save(suggestedName) {
        const { path, reports } = await download(suggestedName)
        if (path === undefined && !isCancelled(reports)) throw new Error('The file could not be written.')
        return path === undefined ? undefined : { path }
      },
      async read() {
        const { path } = await download('file')
        if (path === undefined) throw new Error('The file could not be written to the temporary folder.')
        try {
          return await readFile(path)
        } finally {
          rmSync(path, { force: true })
        }
      },
    })
    return { body: JSON.stringify(saved ?? null) }
  }

  private async download(window: ShellWindow, address: string, suggestedName: string): Promise<Ending> {
    const ended = new Promise<Ending>((resolve) => this.endings.set(address, resolve))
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
export function isCancelled(reports: number[]): boolean {
  const silences = reports.slice(1).map((time, index) => time - reports[index]!)
  return silences.at(-1) === Math.max(...silences)
}
