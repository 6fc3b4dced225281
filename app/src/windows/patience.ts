import { showMessage } from '../../../tools/message.mjs'
import { hasDisplay } from '../runtime/x11'
import { appName, constants } from '../utility/constants'
import { exit, isSigningOut } from '../utility/exit'
import { i18n } from '../utility/i18n'
import { log, onlyNews } from '../utility/log'
import { Queue } from '../utility/promise'
import { nextWindow } from './window'

/** Milliseconds until the browser is tried again. */
const [FIRST_PAUSE, LONGEST_PAUSE] = [constants.ONE_SECOND / 2, 10 * constants.ONE_SECOND]
/** Milliseconds without any window after which the user hears that nothing is lost yet. */
const LONGEST_SILENCE = 4 * constants.ONE_SECOND

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/**
 * Asks about work that only the program has, until there is an answer. The browser may be away for long: it is being
 * updated, the disk is full, a remote desktop has lost its screen.
 */
export async function askUntilAnswered<T>(ask: () => Promise<T>): Promise<T> {
  const tell = onlyNews((error) => {
    log.error(error)
    log.info('What is in no file waits until the browser shows the question about it.')
  })
  for (;;) {
    try {
      return await ask()
    } catch (error) {
      // Whoever signs out has no screen any more, and nobody would answer.
      if (isSigningOut() && !(await hasDisplay())) exit()
      tell(error)
    }
    breakSilence()
    await wait(pause)
    pause = Math.min(2 * pause, LONGEST_PAUSE)
  }
}

/** Of one after the other: two questions would hide each other, and an editor that opens again the next one. */
const decisions = new Queue()

/** Decides what becomes of work whose page has gone: the user is asked until it is settled, or he goes on with it. */
export const settle = (wantsToGoOn: () => Promise<boolean>, goOn: () => Promise<unknown>): Promise<void> =>
  decisions.add(async () => {
    while (await askUntilAnswered(wantsToGoOn))
      // Whoever closes the new window while it opens is asked again.
      if (await goOn().catch(log.error)) return
  })

let pause = FIRST_PAUSE
let isSilent = false

async function breakSilence(): Promise<void> {
  if (isSilent) return
  isSilent = true
  const opened = nextWindow()
  const isShort = await Promise.race([opened.then(() => true), wait(LONGEST_SILENCE)])
  const text = i18n(
    'The browser does not start. What you have drawn is still there: as soon as the browser starts, you are asked about it. If the disk is full, make room. Do not turn off the computer.',
  )
  const notice = isShort ? undefined : showMessage(appName, text)
  await opened
  notice?.kill()
  isSilent = false
  pause = FIRST_PAUSE
}
