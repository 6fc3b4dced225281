import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs'
import { uptime } from 'node:os'
import { join } from 'node:path'
import { isRunning } from '../runtime/profile'
import type { ShellWindow } from '../runtime/shellWindow'
import { replaceFile } from '../utility/configFile'
import { constants } from '../utility/constants'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { getUserDataPath } from '../utility/paths'
import { showErrorBox, showMessageBox } from './dialog'

/** Between two looks at the diagram; a copy holds up the page, so it is that much longer for each megabyte. */
const PAUSE = 2 * constants.ONE_SECOND

const getFolder = () => join(getUserDataPath(), 'recovery')

/** Keeps what an editor window has not saved in a file, which outlasts a crash or a cut of the power. */
export class RecoveryCopy {
  private readonly path: string
  private timer?: NodeJS.Timeout

  constructor(private readonly window: ShellWindow) {
    this.path = join(getFolder(), `${process.pid}-${window.id}.svg`)
    for (const end of ['closed', 'crashed'] as const) window.on(end, () => this.stop())
    this.updateAfter(PAUSE)
  }

  exists(): boolean {
    return existsSync(this.path)
  }

  /** The user has saved the diagram or given it up. */
  discard(): void {
    this.stop()
    rmSync(this.path, { force: true })
  }

  /** Offers the newest diagram that an earlier run left behind; others wait for the next start. */
  async offerLeftOver(): Promise<void> {
    const [left] = findLeftOver()
    if (!left) return
    const { response } = await showMessageBox(
      {
        type: 'question',
        buttons: [i18n('Restore'), i18n('Discard'), i18n('Later')],
        message: i18n('Do you want to restore your unsaved diagram?'),
        detail: i18n(
          'The program ended before it was saved. It was last changed on %s.',
          timeText(left.time),
        ),
      },
      this.window,
    )
    if (response === 0) await this.restore(left.path)
    if (response === 1) rmSync(left.path, { force: true })
  }

  private async restore(path: string): Promise<void> {
    try {
      await this.window.call('restore-diagram', readFileSync(path, 'utf8'))
      renameSync(path, this.path)
    } catch (error) {
      log.error(error)
      await showErrorBox(i18n('The diagram could not be restored.'), path, this.window)
    }
  }

  private stop(): void {
    clearTimeout(this.timer)
    this.timer = undefined
  }

  private updateAfter(pause: number): void {
    this.timer = setTimeout(async () => {
      const size = await this.update().catch((error) => this.timer && log.error(error))
      if (this.timer) this.updateAfter(PAUSE * (1 + (size ?? 0) / constants.ONE_MB))
    }, pause)
  }

  /** @returns the size of the new copy */
  private async update(): Promise<number> {
    const text = await this.window.call('get-unsaved-news')
    if (typeof text !== 'string' || !this.timer) return 0
    if (text === '') rmSync(this.path, { force: true })
    else {
      mkdirSync(getFolder(), { recursive: true, mode: 0o700 })
      replaceFile(this.path, text)
    }
    return text.length
  }
}

/** The copies of programs that no longer run, newest first. Numbers of processes are used again. */
function findLeftOver(): { path: string; time: number }[] {
  const systemStart = Date.now() - uptime() * constants.ONE_SECOND
  return (existsSync(getFolder()) ? readdirSync(getFolder()) : [])
    .filter((name) => /^\d+-.+\.svg$/.test(name))
    .map((name) => {
      const path = join(getFolder(), name)
      return { path, owner: Number.parseInt(name, 10), time: statSync(path).mtimeMs }
    })
    .filter(({ owner, time }) => time < systemStart || owner === process.pid || !isRunning(owner))
    .sort((a, b) => b.time - a.time)
}

function timeText(time: number): string {
  const style = { dateStyle: 'long', timeStyle: 'short' } as const
  return new Date(time).toLocaleString(undefined, style)
}
