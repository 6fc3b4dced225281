import { GeomRect } from '../../../src/kavri/utility/GeomRect'
import { log } from '../page/log'
import { offerDownload } from '../page/programGone'
import { ask, on, sendLast } from '../runtime/bridge'
import { isProven } from '../runtime/servedPage'
import { i18n } from '../utility/i18n'
import { findChange, type TextChange } from '../utility/textChange'
import type { Editor } from './editorApi'
import { findOpenRows, type OpenRows, typeOpenRows } from './openRows'
import type { DiagramGuard, FileDetails } from './unsavedDiagram'

/** What the program has of a page, in case that ends. */
export interface KeptWork {
  text: string
  /** No file holds it as it is. */
  isUnsaved: boolean
  /** What was done last isn't in it. */
  isOlder?: boolean
  /** Its user was about to close the page. */
  isLast?: boolean
}

/** A diagram, as it would stand in its file, with what is needed to go on with it. */
export interface KeptDiagram extends KeptWork {
  file: FileDetails
  /** What was seen of it, in inches. */
  view: { x: number; y: number; width: number; height: number }
  openRows?: OpenRows
  /** Its user has closed the window, and is to be asked about those rows. */
  isLeft?: boolean
}

/** What has become of it since the program got it last. */
export interface WorkNews extends Omit<KeptWork, 'text'> {
  /** Grows from one to the next. */
  number: number
  /** Of those news whose text has changed; 0 for the first. */
  base: number
  change: TextChange
}

/** What a user works on in a page. */
export interface OpenWork {
  /** Changes with all that the program has to know, and takes no time. */
  findState(): string
  /**
   * The page stands still meanwhile.
   * @param isLeaving its user leaves what is still being drawn or typed, instead of going on with it
   */
  look(isLeaving: boolean): KeptWork
  /** What belongs to it besides, and takes no time. */
  describe(isLeaving: boolean): object
  /** What its user needs once the program has ended; nothing if it is in a file. */
  findDownload(): { text: string; name: string } | undefined
  /** Closing the page loses something, as far as that can be known without the program. */
  mayBeLost(): boolean
}

/** Milliseconds between two looks at what the user does. */
const INTERVAL = 200
/**
 * The page stands still while the diagram is stored. That disturbs nobody after a rest so many times as long, nor, as
 * long as he doesn't rest, in so small a part of his time.
 */
const [REST_FOR_WORK, TIME_FOR_WORK] = [10, 20]
/** Milliseconds that storing a diagram may take that nobody has stored yet. */
const FIRST_EFFORT = 100
/** Letters that are sent at a time. More at once would hold up the browser. */
const PIECE = 2 ** 19

const INPUT = ['pointermove', 'pointerdown', 'pointerup', 'wheel', 'keydown', 'keyup', 'input'] as const
/** They steer what is being dragged. Other keys show that it has been dropped where the page doesn't hear that. */
const STEERING = ['Shift', 'Control', 'Alt', 'Meta']

/** What the page has told the program. */
interface Told {
  number: number
  state: string
  work: KeptWork
}

const NOTHING: Told = { number: 0, state: '', work: { text: '', isUnsaved: false } }

/** Hands the work to the program after each stroke: it can care for it when this page has gone. */
export class HandedWork {
  /** What the program has for certain. */
  private known = NOTHING
  /** What is there, or on its way. */
  private last = NOTHING
  /** Milliseconds that the last two looks took: the first one at a diagram takes far longer than those after it. */
  private efforts = [FIRST_EFFORT, FIRST_EFFORT]
  private lastInput = 0
  private lastLook = 0
  /** What is being dragged is in no state to be kept. */
  private isPressed = false
  private isHanding = false
  /** The program has the last word, unless the user does more in this window. */
  private isOver = false
  /** The program has ended, and the user knows. */
  private isAlone = false

  constructor(private readonly work: OpenWork) {
    const note = (event: Event) => {
      this.lastInput = performance.now()
      this.isOver = false
      if (!STEERING.includes((event as KeyboardEvent).key))
        this.isPressed = event instanceof PointerEvent && event.buttons !== 0
    }
    for (const type of INPUT) window.addEventListener(type, note, { capture: true, passive: true })
    setInterval(() => this.handOver().catch(log.error), INTERVAL)
    // Whoever goes to the window's close button doesn't draw.
    document.documentElement.addEventListener('pointerleave', ({ buttons }) => {
      if (buttons !== 0) return
      this.lastInput = -Infinity
      this.handOver().catch(log.error)
    })
    on('would-lose-diagram', () => this.wouldLose())
    on('program-gone', () => this.onProgramGone())
  }

  private async handOver(): Promise<void> {
    if (this.isOver) return
    const state = this.work.findState()
    if (this.lastInput !== 0 && state !== this.last.state) this.announce()
    if (this.isHanding || this.isPressed || state === this.known.state || !this.hasTime()) return
    this.isHanding = true
    try {
      const news = this.findNews(false)
      const told = this.last
      const isTaken = await send(news)
      // It gets the whole text after the next rest.
      this.known = isTaken ? told : NOTHING
    } catch (error) {
      this.efforts = [FIRST_EFFORT, FIRST_EFFORT]
      throw error
    } finally {
      this.isHanding = false
    }
  }

  private hasTime(): boolean {
    const { lastInput, lastLook } = this
    const [now, effort] = [performance.now(), Math.min(...this.efforts)]
    return now - lastInput >= effort * REST_FOR_WORK || now - lastLook >= effort * TIME_FOR_WORK
  }

  /** If the page ends before the next news, the program can say that something is missing. */
  private announce(): void {
    ask('/kept/coming', this.last.number + 1).catch(log.error)
  }

  private findNews(isLeaving: boolean): WorkNews {
    const { known } = this
    const begin = performance.now()
    // What is still being dragged doesn't show in the state.
    const isKnown = !this.isPressed && this.work.findState() === known.state && !known.work.isOlder
    const work = isKnown ? known.work : this.work.look(isLeaving)
    const { text, ...about } = work
    const change = findChange(known.work.text, text)
    this.lastLook = performance.now()
    this.efforts = [this.efforts[1]!, this.lastLook - begin]
    const number = this.last.number + 1
    // Whoever leaves completes what he has drawn.
    this.last = { number, state: this.work.findState(), work }
    return { ...about, ...this.work.describe(isLeaving), number, base: known.number, change }
  }

  /** @returns whether the window has to stay, since only it has what was drawn */
  private onProgramGone(): boolean {
    if (this.isAlone) return true
    const download = this.work.findDownload()
    this.isAlone = download !== undefined
    if (download) offerDownload(download.text, download.name)
    return this.isAlone
  }

  /**
   * The page may end now: the program has all of it, and asks its user. However long that takes, the browser waits.
   * @returns whether the browser has to ask him whether he wants to leave
   */
  wouldLose(): boolean {
    if (!isProven()) return this.work.mayBeLost()
    this.announce()
    this.isOver = sendLast('/kept', JSON.stringify({ ...this.findNews(true), isLast: true }))
    return !this.isOver && this.work.mayBeLost()
  }
}

/** @returns false where the program lacks the text that has changed */
async function send({ change, ...news }: WorkNews): Promise<boolean> {
  let { text } = change
  for (; text.length > PIECE; text = text.slice(PIECE))
    await ask('/kept/piece', { number: news.number, text: text.slice(0, PIECE) })
  const body = JSON.stringify({ ...news, change: { ...change, text } })
  const { ok, status } = await fetch('/kept', { method: 'POST', body })
  if (!ok && status !== 409) throw new Error(`The program has not taken what was drawn. ${status}`)
  return ok
}

export const diagramIn = (editor: Editor, guard: DiagramGuard): OpenWork => ({
  findState: () => JSON.stringify([editor.getRevision(), editor.isAtWork(), guard.getFile(), findOpenRows()]),
  look: guard.look,
  describe(isLeaving) {
    // The window comes back for what its user is asked about, not for all that is marked in the rows.
    const isAsked = !isLeaving || guard.keepsOpenRows()
    return { file: guard.getFile(), view: findView(), openRows: isAsked ? findOpenRows() : undefined }
  },
  findDownload() {
    const { isUnsaved, text } = guard.look()
    return isUnsaved ? { text, name: guard.getFile().name ?? `${i18n('diagram')}.svg` } : undefined
  },
  mayBeLost: () => guard.keepsOpenRows() || guard.look().isUnsaved,
})

/** The engine's global: its editor object doesn't tell what is seen. */
declare const kavri: { diagramManager: { getVisibleCanvasRect(): GeomRect } }

function findView(): KeptDiagram['view'] {
  const { left, bottom, right, top } = kavri.diagramManager.getVisibleCanvasRect()
  return { x: left, y: bottom, width: right - left, height: top - bottom }
}

/** @returns what the program has of a page that has gone */
export async function findKept<W extends KeptWork>(id: string): Promise<W> {
  const response = await fetch(`/kept/${id}`)
  if (!response.ok) throw new Error(await response.text())
  return response.json()
}

/** Ends when the diagram is there. */
export async function goOnWithDiagram(editor: Editor, guard: DiagramGuard, id: string): Promise<void> {
  const diagram = await guard.goOn(findKept(id))
  const run = (command: string, ...values: unknown[]) =>
    editor.executeCommandEx(command, () => {}, log.error, ...values)
  const { x, y, width, height } = diagram.view
  const show = (part: number) => {
    const [left, bottom] = [x + (width * (1 - part)) / 2, y + (height * (1 - part)) / 2]
    run('zoomToFit', new GeomRect({ x: left, y: bottom, width: width * part, height: height * part }))
  }
  show(1)
  // The editor leaves some room around what it is to show.
  const shown = findView()
  show(Math.max(width / shown.width, height / shown.height))
  // Else the next change of the window's size would show all.
  run('pan', 0, 0)
  const { openRows, isLeft } = diagram
  if (openRows)
    typeOpenRows(openRows)
      .then(() => isLeft && guard.keepsOpenRows())
      .catch(log.error)
}
