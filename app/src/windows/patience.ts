import { showMessage } from '../../../tools/message.mjs'
import { hasDisplay } from '../runtime/x11'
import { appName, constants } from '../utility/constants'
import { exit, isSigningOut } from '../utility/exit'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { nextWindow } from './window'

const LONGEST_PAUSE = 10 * constants.ONE_SECOND
/** Tries after which the user hears outside of any window that nothing is lost yet. */
const TRIES_BEFORE_NOTICE = 3

/**
 * Asks about work that only the program has, until there is an answer. The browser may be away for long: it is being
 * updated, the disk is full, a remote desktop has lost its screen.
 */
export async function askUntilAnswered<T>(ask: () => Promise<T>): Promise<T> {
  let lastReason = ''
  for (let tries = 1; ; tries++) {
    try {
      return await ask()
    } catch (error) {
      // Whoever signs out has no screen any more, and nobody would answer.
      if (isSigningOut() && !(await hasDisplay())) exit()
      if (`${error}` !== lastReason) {
        log.error(error)
        log.info('What is in no file waits until the browser shows the question about it.')
      }
      lastReason = `${error}`
    }
    if (tries === TRIES_BEFORE_NOTICE) giveNotice()
    await new Promise((resolve) => setTimeout(resolve, Math.min(LONGEST_PAUSE, 2 ** tries * 250)))
  }
}

function giveNotice(): void {
  const notice = showMessage(
    appName,
    i18n(
      'The browser does not start. What you have drawn is still there: as soon as the browser starts, you are asked about it. If the disk is full, make room. Do not turn off the computer.',
    ),
  )
  nextWindow().then(() => notice?.kill())
}
