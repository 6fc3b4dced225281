import { exitCodes } from './constants'
import { exit } from './exit'
import { globals } from './globals'
import { i18n } from './i18n'
import { log } from './log'
import type { MessageBoxOptions } from './remoteFunctions'

/** How errors reach the user; the windows module gives it once windows can be opened. */
export interface ErrorDialogs {
  showMessageBox(options: MessageBoxOptions): Promise<{ response: number }>
  copyText(text: string): Promise<void>
}

let dialogs: ErrorDialogs | undefined
let ending = false

export function setErrorDialogs(errorDialogs: ErrorDialogs): void {
  dialogs = errorDialogs
}

/** An error that nobody caught leaves the main process in doubt: it is shown and the program ends. */
export function establishLastChanceExceptionHandlers(): void {
  if (process.listeners('uncaughtException').includes(onUncaughtException)) return
  process.on('uncaughtException', onUncaughtException)
  process.on('unhandledRejection', onUnhandledRejection)
}

function onUncaughtException(error: Error & { __handled?: boolean }): void {
  if (!error?.__handled) endWithError(error, 'Unhandled Error')
}

function onUnhandledRejection(reason: unknown): void {
  endWithError(reason, 'Unhandled Promise Rejection')
}

async function endWithError(reason: unknown, title: string): Promise<void> {
  const stack = reason instanceof Error ? cleanStack(reason) : `${reason}`
  log.error(stack)
  // The first error is the one to show; those that follow from it are in the log.
  if (ending) return
  ending = true
  try {
    if (globals.uiEnabled && dialogs) await show(dialogs, i18n(title), stack)
  } catch (error) {
    log.error(error)
  }
  exit(exitCodes.exception)
}

async function show({ showMessageBox, copyText }: ErrorDialogs, title: string, stack: string): Promise<void> {
  const buttons = [i18n('OK'), i18n('Copy Error')]
  const options = { type: 'error', noLink: true, defaultId: 0, cancelId: 0, title, message: title } as const
  const { response } = await showMessageBox({ ...options, buttons, detail: stack })
  if (response === 1) await copyText(`${title}\n${stack}`)
}

/** Without the lines of the runtime itself. */
export function cleanStack(error: Error): string {
  const lines = (error.stack ?? `${error}`).split('\n')
  return lines.filter((line) => !/^\s+at .*\(?node:internal\//.test(line)).join('\n')
}
