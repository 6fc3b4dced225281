import { backupConfigFile, type ConfigContents, inspectConfigFile, writeConfigFile } from './configFile'

/** The settings of one file, read and written by dot paths as in "templates.location". */
export class Store {
  private contents: ConfigContents = {}

  /**
   * @param defaults found where the file has nothing; never written
   * @param inMemory the file can't be used: settings last as long as the program runs
   */
  constructor(
    readonly path: string,
    private readonly defaults: ConfigContents = {},
    private readonly inMemory = false,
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
    const { state, contents } = this.inspect()
    if (state === 'unreadable' || (state === 'invalid' && !backupConfigFile(this.path, true)))
      throw new Error(`The configuration file ${this.path} could not be read and was left as it is.`)
    put(contents, key.split('.'), value)
    if (!this.inMemory) writeConfigFile(this.path, contents)
    this.contents = contents
  }

  private read(): ConfigContents {
    const { state, contents } = this.inspect()
    if (state === 'valid') this.contents = contents
    return this.contents
  }

  private inspect() {
    if (!this.inMemory) return inspectConfigFile(this.path)
    return { state: 'valid' as const, contents: this.contents }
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
