import { showErrorBox } from '../windows/dialog'
import { showUnhandledError } from '../windows/failure'
import { exitCodes } from './constants'
import { exit } from './exit'
import { i18n } from './i18n'
import { log } from './log'
import { stackOf } from './stack'

let ending = false

/** An error that nobody caught leaves the main process in doubt: it is shown and the program ends. */
export function establishLastChanceExceptionHandlers(): void {
  if (process.listeners('uncaughtException').includes(onUncaughtException)) return
  process.on('uncaughtException', onUncaughtException)
  process.on('unhandledRejection', (reason) => endWithError(reason, i18n('Unhandled Promise Rejection')))
}

function onUncaughtException(error: Error & { __handled?: boolean }): void {
  if (!error?.__handled) endWithError(error, i18n('Unhandled Error'))
}

async function endWithError(reason: unknown, title: string): Promise<void> {
  log.error(reason)
  // The first error is the one to show; those that follow from it are in the log.
  if (ending) return
  ending = true
  try {
    await showUnhandledError(title, stackOf(reason))
  } catch (failure) {
    log.error(failure)
    await showErrorBox(i18n('Exception in exception handler.'), stackOf(failure)).catch(log.error)
  }
  exit(exitCodes.exception)
}
