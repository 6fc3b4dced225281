import {
  backupConfigFile,
  type ConfigContents,
  getVersion,
  inspectConfigFile,
  messageOf,
  type OpenedConfig,
  quietly,
  writeConfigFile,
} from './configFile'
import { appVersion } from './constants'

/**
 * The settings of one file, read and written by dot paths as in "templates.location". A change that can't be written
 * lasts as long as the program runs, and each one tries the disk again.
 */
export class Store {
  protected contents: ConfigContents = {}
  /** Not in the file yet. */
  private readonly changes = new Map<string, unknown>()
  /** Why they are not. */
  problem: string | undefined

  /** @param defaults found where the file has nothing; never written */
  constructor(
    readonly path: string,
    private readonly defaults: ConfigContents = {},
  ) {}

  get(key: string, defaultValue?: unknown): unknown {
    const own = find(this.read(), key)
    if (own) return structuredClone(own.value)
    const built = find(this.defaults, key)
    return built ? structuredClone(built.value) : defaultValue
  }

  has(key: string): boolean {
    return find(this.read(), key) !== undefined || find(this.defaults, key) !== undefined
  }

  set(key: string, value: unknown): void {
    this.changes.set(key, value)
    try {
      this.write()
      this.problem = undefined
    } catch (error) {
      this.problem = messageOf(error)
    }
  }

  protected write(): void {
    const { state, contents } = inspectConfigFile(this.path)
    if (state === 'unreadable' || (state === 'invalid' && !backupConfigFile(this.path, true)))
      throw new Error(`The configuration file ${this.path} could not be read and was left as it is.`)
    writeConfigFile(this.path, this.change(contents))
    this.contents = contents
    this.changes.clear()
  }

  protected readFile(): ConfigContents {
    const { state, contents } = inspectConfigFile(this.path)
    if (state === 'valid') this.contents = contents
    return this.contents
  }

  private read(): ConfigContents {
    const contents = this.readFile()
    return this.changes.size > 0 ? this.change(structuredClone(contents)) : contents
  }

  private change(contents: ConfigContents): ConfigContents {
    for (const [key, value] of this.changes) put(contents, key.split('.'), value)
    return contents
  }
}

/** The settings of a file that could not be written, or not even read, when the program started. */
export class HeldStore extends Store {
  constructor(
    path: string,
    defaults: ConfigContents,
    opened: OpenedConfig,
    private readonly open: () => OpenedConfig,
  ) {
    super(path, defaults)
    this.contents = opened.contents
  }

  protected override write(): void {
    quietly(() => {
      const { problem } = this.open()
      if (problem !== undefined) throw new Error(problem)
      super.write()
    })
  }

  protected override readFile(): ConfigContents {
    // Another program may have had more luck with the file.
    const file = quietly(() => inspectConfigFile(this.path)).contents
    if (getVersion(file) === appVersion) this.contents = file
    return this.contents
  }
}

const isRecord = (value: unknown): value is ConfigContents => typeof value === 'object' && value !== null

function find(contents: ConfigContents, key: string): { value: unknown } | undefined {
  let value: unknown = contents
  for (const name of key.split('.')) {
    if (!isRecord(value) || !Object.hasOwn(value, name)) return undefined
    value = value[name]
  }
  return { value }
}

function put(contents: ConfigContents, [name, ...rest]: string[], value: unknown): void {
  if (name === undefined || name === '__proto__') return
  if (rest.length === 0) contents[name] = value
  else {
    const inner = Object.hasOwn(contents, name) ? contents[name] : undefined
    const record = isRecord(inner) ? inner : {}
    contents[name] = record
    put(record, rest, value)
  }
}
