import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { messageOf } from '../utility/configFile'
import { log } from '../utility/log'
import type { TemplateDatabase } from './TemplateDatabase'
import { idOf, isTemplateFile, sourceAt } from './templateFile'
import { parseTemplateRecord } from './templateRecord'

/** Shared folders send no events. */
const MS_BETWEEN_SCANS = 2000
/** Fewer than Node has threads for files: a share that hangs must leave some to the rest of the program. */
const FILES_AT_ONCE = 3
const OLDER_TEMPLATE = /\.(ujdt|ruv|qlo|wyt|pxa|ikr|hvd|ozn)$/i

/** Keeps the database in step with a folder. It only reads the folder. */
export class TemplateScanner {
  /** The last complaint about each path: none is logged twice in a row. */
  private readonly complaints = new Map<string, string>()
  /** The stamps of files that hold no template. */
  private readonly broken = new Map<string, string>()
  private timer: NodeJS.Timeout | undefined
  private scanning = Promise.resolve()
  private stopped = false

  constructor(
    private readonly folder: string,
    private readonly database: TemplateDatabase,
  ) {}

  /** Resolves after the first scan. */
  async start(): Promise<void> {
    this.scanning = this.database.change(() => this.scan())
    await this.scanning
    if (!this.stopped) this.timer = setTimeout(() => this.start(), MS_BETWEEN_SCANS).unref()
  }

  stop(): Promise<void> {
    this.stopped = true
    clearTimeout(this.timer)
    return this.scanning
  }

  private async scan(): Promise<void> {
    try {
      const names = await readdir(this.folder)
      this.complaints.delete(this.folder)
      for (const name of names.filter((each) => OLDER_TEMPLATE.test(each)))
        this.complain(join(this.folder, name), 'It is an older template, which needs the drawing service.')
      const paths = names.filter(isTemplateFile).map((name) => join(this.folder, name))
      this.forgetAllBut(new Set(paths))
      await Promise.all(Array.from({ length: FILES_AT_ONCE }, () => this.readAll(paths)))
    } catch (error) {
      this.complain(this.folder, messageOf(error))
    }
  }

  private forgetAllBut(paths: Set<string>): void {
    for (const { summary, source } of this.database.getEntries())
      if (source && !paths.has(source.path)) this.database.deleteTemplate(summary.templateId)
  }

  private async readAll(waiting: string[]): Promise<void> {
    for (let path = waiting.pop(); path && !this.stopped; path = waiting.pop())
      await this.read(path).catch((error) => this.complain(path, messageOf(error)))
  }

  private async read(path: string): Promise<void> {
    const id = idOf(path)
    const source = await sourceAt(path)
    if ([this.database.getTemplate(id)?.source?.stamp, this.broken.get(path)].includes(source.stamp)) return
    const record = parseTemplateRecord(await readFile(path, 'utf8'))
    if (record) return this.database.putTemplate(id, record, source)
    this.broken.set(path, source.stamp)
    this.database.deleteTemplate(id)
    this.complain(path, 'It holds no template.')
  }

  private complain(path: string, reason: string): void {
    if (this.complaints.get(path) !== reason) log.error(`The template scanner skips ${path}. ${reason}`)
    this.complaints.set(path, reason)
  }
}
