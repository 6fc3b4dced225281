/** State that every window sees; it lives in the main process. */
export interface Globals {
  /** Dialogs and message boxes may be shown. */
  uiEnabled: boolean
  /** A host program drives the application. */
  apiMode: boolean
  /** Version of the host interface. */
  apiVersion: number | undefined
  /** The host has started an editor window. */
  editorStarted: boolean
  /** The log level of pages that start from now on. */
  logLevel: string
  templates: TemplateSettings | undefined
  /** The application is quitting. */
  exiting: boolean
  locale: string
}

export interface TemplateSettings {
  custom: boolean
  /** Absent for the built-in templates and while the folder is away. */
  location?: string
  enableManagement?: boolean
}

const FLAGS: readonly string[] = ['uiEnabled', 'apiMode', 'editorStarted', 'exiting']
const TEXTS: readonly string[] = ['logLevel', 'locale']

const values: Globals = {
  uiEnabled: false,
  apiMode: false,
  apiVersion: undefined,
  editorStarted: false,
  logLevel: 'info',
  templates: undefined,
  exiting: false,
  locale: 'en-US',
}

/** Flags are kept as true or false whatever is assigned. */
export const globals: Globals = new Proxy(values, {
  set: (target, name, value) => Reflect.set(target, name, FLAGS.includes(name as string) ? !!value : value),
})

export const isGlobalName = (name: unknown): name is keyof Globals =>
  typeof name === 'string' && Object.hasOwn(values, name)

/** Assigns a value that comes from a page. */
export function setProperty(name: keyof Globals, value: unknown): unknown {
  const type = TEXTS.includes(name) ? 'string' : name === 'apiVersion' ? 'number' : 'object'
  if (!FLAGS.includes(name) && typeof value !== type) throw new Error(`Invalid value for property ${name}.`)
  return Object.assign(globals, { [name]: value })[name]
}
