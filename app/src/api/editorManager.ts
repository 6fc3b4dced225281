/*
 * Answers the calls that a host makes to the program itself: its version, its logging, the
 * template configuration, casebooks and the creation of editors. The methods are kept in two
 * tables, and the second takes over the first, replaces the template method by a guarded one and
 * adds more. Methods either return a value or a promise, and report failure by throwing or
 * rejecting.
 */
import { loadCasebookFromFile, loadCasebookFromString } from '../diagramFiles'
import type { HostMethods } from '../rpc/rpcRouter'
import type { ShellWindow } from '../runtime/shellWindow'
import { setTemplateConfiguration } from '../templates/templateConfiguration'
import { appVersion } from '../utility/constants'
import { globals } from '../utility/globals'
import { log, setLogLevel } from '../utility/log'
import { initializeEditorShim } from './editorShim'
import { requireText } from './parameters'

/** Windows open one after the other: the window system knows them only by their order. */
let lastOpening: Promise<unknown> = Promise.resolve()

/**
 * The caller gets the opening with its failure, while the chain keeps a version that can't reject.
 * If the first window fails to open, the second still opens after it.
 */
function openInTurn(open: () => Promise<ShellWindow>): Promise<ShellWindow> {
  const opening = lastOpening.then(open)
  lastOpening = opening.catch(() => {})
  return opening
}

/**
 * The reply doesn't wait for the window. A failure to open is therefore not an answer to this
 * call: the shim logs it and ends.
 */
function newEditor(ipcResourceName: string): true {
  log.info(`Creating an editor using pipe name ${ipcResourceName}.`)
  initializeEditorShim(ipcResourceName, openInTurn)
  return true
}

function useTemplates(
  custom: boolean,
  location: unknown,
  management = false,
  lenient = false,
): Promise<true> {
  // Turns the two callbacks into a promise. Any falsy location is passed on as `undefined`.
  return new Promise((resolve, reject) =>
    setTemplateConfiguration(custom, location || undefined, management, lenient, () => resolve(true), reject),
  )
}

/**
 * The location alone decides: a path turns custom templates on, and `null` turns them off.
 */
const setTemplateLocation = (location: unknown) => useTemplates(Boolean(location), location)

/** What concerns the program as a whole. */
export const editorManager: HostMethods = {
  Ping: () => true,
  GetVersion: () => appVersion,
  Get(name) {
    // An unknown name fails the call rather than answering `undefined`, which the host could take
    // for a value.
    if (name !== 'uiEnabled') throw new Error(`Cannot get property ${name}.`)
    return globals.uiEnabled
  },
  Set(name, value) {
    if (name !== 'uiEnabled') throw new Error(`Cannot set property ${name}.`)
    globals.uiEnabled = Boolean(value)
    return true
  },
  ConfigureLog(level) {
    log.info(`Configure Log Level to: ${level}`)
    setLogLevel(level)
    globals.logLevel = String(level)
    return true
  },
  NewEditor: (name) => newEditor(requireText(name, 'ipcResourceName')),
  SetTemplateLocation: setTemplateLocation,
}

function withoutEditors(methods: HostMethods): HostMethods {
  // The flag is read at each call, not when the table is built. A successful Startup sets it;
  // NewEditor alone doesn't, so templates can still be configured between the two.
  const guarded = Object.entries(methods).map(([name, method]) => [
    name,
    (...parms: unknown[]) => {
      if (globals.editorStarted) throw new Error(`The method ${name} cannot be called with editors active.`)
      return method(...parms)
    },
  ])
  return Object.fromEntries(guarded)
}

/** From version 3 of the interface on. */
export const editorManager2: HostMethods = {
  ...editorManager,
  ...withoutEditors({
    SetTemplateLocation: setTemplateLocation,
    // The host gives `management` before `location`, `useTemplates` takes them the other way
    // round.
    EnableCustomTemplates: (management, location, lenient) =>
      useTemplates(true, location, Boolean(management), Boolean(lenient)),
    DisableCustomTemplates: () => useTemplates(false, undefined),
  }),
  LoadCasebookFromFile: (path) => loadCasebookFromFile(requireText(path, 'casebookPath')),
  LoadCasebookFromString: (text) => loadCasebookFromString(requireText(text, 'encodedCasebook')),
}
