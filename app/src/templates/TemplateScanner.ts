/*
 * Polls one folder and carries its changes into the template database. Each scan lists the files,
 * drops entries whose file is gone and reads just the files whose stamp isn't known yet, so an
 * unchanged folder costs little more than the listing. A scan runs as one `database.change`, which
 * keeps it apart from saves and deletions. The next one is timed after the last has ended, until
 * `stop` breaks the chain.
 */
import { messageOf } from '../utility/configFile'
import type { DiskTasks } from '../utility/diskTasks'
import { log } from '../utility/log'
import type { TemplateDatabase } from './TemplateDatabase'
import { idOf, isOlder, type Source } from './templateFile'
import { look, withinLimit } from './templateLocation'
import type { TemplateRecord } from './templateRecord'

/** Shared folders send no events. */
const MS_BETWEEN_SCANS = 2000
/**
 * Each batch has a time limit of its own: 23 changed files are read as 10, 10 and 3.
 */
const FILES_AT_ONCE = 10

/** Keeps the database in step with a folder. It only reads the folder. */
export class TemplateScanner {
  /** The last complaint about each path: none is logged twice in a row. */
  private readonly complaints = new Map<string, string>()
  /** The stamps of files that hold no template. */
  private readonly broken = new Map<string, string>()
  private timer: NodeJS.Timeout | undefined
  private scanning = Promise.resolve()
  private readonly end = new AbortController()

  constructor(
    private readonly folder: string,
    private readonly database: TemplateDatabase,
  ) {}

  /** Resolves after the first scan. */
  async start(): Promise<void> {
    this.scanning = this.database.change(() => this.scan())
    await this.scanning
    // Setting the timer after the scan keeps two scans from overlapping. `stop` may have come
    // during the scan, and then no other may follow.
    if (!this.end.signal.aborted) this.timer = setTimeout(() => this.start(), MS_BETWEEN_SCANS).unref()
  }

  /**
   * Work on the built-in folder doesn't heed the signal, so the promise may last until such a scan
   * is through.
   */
  stop(): Promise<void> {
    this.end.abort()
    clearTimeout(this.timer)
    return this.scanning
  }

  private async scan(): Promise<void> {
    try {
      const sources = await this.look('listTemplates', this.folder)
      this.complaints.delete(this.folder)
      for (const { path } of sources.filter(isOlder))
        this.complain(path, 'It is an older template, which needs the drawing service.')
      const templates = sources.filter((source) => !isOlder(source))
      // Reached only when the listing succeeded: a folder that is away throws above, so its
      // templates stay in the database.
      this.forgetAllBut(new Set(templates.map(({ path }) => path)))
      const changed = templates.filter((source) => this.isChanged(source))
      while (changed.length > 0) await this.read(changed.splice(0, FILES_AT_ONCE))
    } catch (error) {
      if (!this.end.signal.aborted) this.complain(this.folder, messageOf(error))
    }
  }

  private forgetAllBut(paths: Set<string>): void {
    for (const { summary, source } of this.database.getEntries())
      if (source && !paths.has(source.path)) this.database.deleteTemplate(summary.templateId)
  }

  private isChanged({ path, stamp }: Source): boolean {
    return ![this.database.getTemplate(idOf(path))?.source?.stamp, this.broken.get(path)].includes(stamp)
  }

  private async read(sources: Source[]): Promise<void> {
    const paths = sources.map(({ path }) => path)
    const records = await this.look('readTemplates', paths)
    for (const [index, source] of sources.entries()) await this.take(source, records[index])
  }

  private async take(source: Source, record: TemplateRecord | Error | undefined): Promise<void> {
    const { path, stamp } = source
    // The stamp isn't kept, so the next scan tries the file again; an entry read earlier stays.
    if (record instanceof Error) return this.complain(path, messageOf(record))
    if (record) return this.database.putTemplate(idOf(path), record, source)
    this.broken.set(path, stamp)
    this.database.deleteTemplate(idOf(path))
    this.complain(path, 'It holds no template.')
  }

  private look<N extends 'listTemplates' | 'readTemplates'>(name: N, place: Parameters<DiskTasks[N]>[0]) {
    return look(name, place, AbortSignal.any([this.end.signal, withinLimit()]))
  }

  private complain(path: string, reason: string): void {
    if (this.complaints.get(path) !== reason) log.error(`The template scanner skips ${path}. ${reason}`)
    this.complaints.set(path, reason)
  }
}
