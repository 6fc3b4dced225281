import { type HostMethods, serve } from '../rpc/rpcRouter'
import * as templateConfiguration from '../templates/templateConfiguration'
import { exitCodes } from '../utility/constants'
import { exit } from '../utility/exit'
import { globals } from '../utility/globals'
import { log } from '../utility/log'
import { untilUserHasLeft } from '../windows/editorWindow'
import { editorManager, editorManager2 } from './editorManager'

/** The manager's methods in each version of the interface; those of the editors are the same in all. */
const apiSets: Partial<Record<number, HostMethods>> = {
  2: editorManager,
  3: editorManager2,
  4: editorManager2,
}

export function isSupportedApi(version: number): boolean {
  return version in apiSets
}

/** Answers whether the manager listens. The program ends with its pipes. */
export function initializeEditorManager(ipcResourceName: string): boolean {
  try {
    const methods = apiSets[globals.apiVersion ?? 0]
    if (!methods) throw new Error('API version is not supported.')
    serve(ipcResourceName, methods, dispose)
    return true
  } catch (error) {
    log.error(`Failed to initialize EditorManager - API version ${globals.apiVersion}. ${error}`)
    return false
  }
}

async function dispose(): Promise<void> {
  log.info('Disposing the editor manager')
  // An editor has ended under the host, and its user still works on what was drawn.
  await untilUserHasLeft()
  try {
    await templateConfiguration.dispose()
  } catch (error) {
    log.error(`Unable to dispose the editor manager. ${error}`)
    exit(exitCodes.exception)
  }
  exit(exitCodes.success)
}
