import { mkdirSync, readdirSync, readFileSync } from 'node:fs'
import { readdir, readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { messageOf } from '../utility/configFile'
import { log } from '../utility/log'
import { Queue } from '../utility/promise'
import { replaceWhenFree } from '../utility/replaceFile'
import { digestOf, type Source } from './templateFile'
import { look } from './templateLocation'
import type { TemplateRecord, TemplateSummary } from './templateRecord'

const INDEX = 'index.json'
const EARTH_RADIUS_IN_METRES = 6_371_008.8

export interface TemplateEntry {
  summary: TemplateSummary
  /** Name of the file in the database's folder that holds the diagram. */
  copy: string
  /** Absent for a template that was saved without a file. */
  source?: Source
}

/** The index of the templates, with a copy of every diagram for the times when their folder is away. */
export class TemplateDatabase {
  private readonly entries = new Map<string, TemplateEntry>()
  private readonly changes = new Queue()
  private readonly collator: Intl.Collator
  private sorted: TemplateSummary[] | undefined
  private unsaved = false

  constructor(
    private readonly folder: string,
    locale: string,
  ) {
    this.collator = collatorFor(locale)
    try {
      mkdirSync(folder, { recursive: true })
      this.readIndex()
    } catch (error) {
      log.error(`Unable to read the template database in ${folder}. ${messageOf(error)}`)
    }
  }

  getTemplateGroups(): string[] {
    return [...new Set(this.all().map(({ groupName }) => groupName))].sort(this.collator.compare)
  }

  findAllTemplates(searchText = ''): TemplateSummary[] {
    const words = searchText.toLowerCase().split(/\s+/).filter(Boolean)
    return this.all().filter(({ name, description, keywords }) => {
      const text = `${name} ${description ?? ''} ${keywords ?? ''}`.toLowerCase()
      return words.every((word) => text.includes(word))
    })
  }

  findTemplates(groupName: string, searchText?: string): TemplateSummary[] {
    return this.findAllTemplates(searchText).filter((summary) => summary.groupName === groupName)
  }

  findTemplatesByLocation(latitude: number, longitude: number, metres: number): TemplateSummary[] {
    return this.all().filter(
      ({ location }) => isPlace(location) && metresBetween(location, { latitude, longitude }) <= metres,
    )
  }

  getTemplate(id: string): TemplateEntry | undefined {
    return this.entries.get(id)
  }

  getEntries(): TemplateEntry[] {
    return [...this.entries.values()]
  }

  async getTemplateSvg(id: string): Promise<string | undefined> {
    const entry = this.entries.get(id)
    if (!entry) return undefined
    try {
      return await readFile(join(this.folder, entry.copy), 'utf8')
    } catch (error) {
      // A second program that follows another folder clears away the copies that it doesn't know.
      if (!entry.source) throw error
      return (await look('readTemplate', entry.source.path))?.templateSvg
    }
  }

  /** Runs the work when all earlier changes have ended, and keeps its result on the disk. */
  change<T>(work: () => Promise<T>): Promise<T> {
    return this.changes.add(() => work().finally(() => this.writeIndex()))
  }

  /** Adds or replaces a template; belongs in a `change`. */
  async putTemplate(templateId: string, record: TemplateRecord, source?: Source): Promise<void> {
    const { groupName, name, description, keywords, location, templateSvg } = record
    const copy = `${digestOf(templateSvg)}.svg`
    try {
      await replaceWhenFree(join(this.folder, copy), templateSvg, { flush: false })
    } catch (error) {
      if (!source) throw error
      log.error(`Unable to keep a copy of the template ${source.path}. ${messageOf(error)}`)
    }
    const summary = { templateId, groupName, name, description, keywords, location }
    this.entries.set(templateId, { summary, copy, source })
    this.touch()
  }

  /** Belongs in a `change`. */
  deleteTemplate(id: string): boolean {
    this.touch()
    return this.entries.delete(id)
  }

  private touch(): void {
    this.sorted = undefined
    this.unsaved = true
  }

  private all(): TemplateSummary[] {
    this.sorted ??= this.getEntries()
      .map(({ summary }) => summary)
      .sort((a, b) => this.collator.compare(a.name, b.name) || (a.templateId < b.templateId ? -1 : 1))
    return this.sorted
  }

  /** An entry without its copy is left out: the next scan reads its file again. */
  private readIndex(): void {
    const files = new Set(readdirSync(this.folder))
    if (!files.has(INDEX)) return
    const entries: TemplateEntry[] = JSON.parse(readFileSync(join(this.folder, INDEX), 'utf8'))
    for (const entry of entries) if (files.has(entry.copy)) this.entries.set(entry.summary.templateId, entry)
  }

  private async writeIndex(): Promise<void> {
    if (!this.unsaved) return
    this.unsaved = false
    try {
      const entries = this.getEntries()
      await replaceWhenFree(join(this.folder, INDEX), JSON.stringify(entries), { flush: false })
      const needed = new Set(entries.map(({ copy }) => copy))
      for (const name of await readdir(this.folder))
        if (/^[\da-f]{40}\.svg$/.test(name) && !needed.has(name))
          await rm(join(this.folder, name), { force: true })
    } catch (error) {
      log.error(`Unable to write the template database in ${this.folder}. ${messageOf(error)}`)
    }
  }
}

/** The locale comes from a settings file and may be none. */
function collatorFor(locale: string): Intl.Collator {
  try {
    return new Intl.Collator(locale, { numeric: true })
  } catch {
    return collatorFor('en')
  }
}

interface Place {
  latitude: number
  longitude: number
}

function isPlace(value: unknown): value is Place {
  const { latitude, longitude } = (value ?? {}) as Partial<Place>
  return typeof latitude === 'number' && typeof longitude === 'number'
}

/** On the great circle. */
function metresBetween(a: Place, b: Place): number {
  const radians = Math.PI / 180
  const haversine = (degrees: number) => Math.sin((degrees * radians) / 2) ** 2
  const across = Math.cos(a.latitude * radians) * Math.cos(b.latitude * radians)
  const sum = haversine(b.latitude - a.latitude) + across * haversine(b.longitude - a.longitude)
  return 2 * EARTH_RADIUS_IN_METRES * Math.asin(Math.min(1, Math.sqrt(sum)))
}
