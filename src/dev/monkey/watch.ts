/*
 * Gathers what goes wrong in a running editor, as lines of text. `Reports` listens to the editor's
 * exception topic, to `console.error` and to the window's error events, and hands over what has
 * piled up at each `take`. `findFaults` inspects the drawing and the page instead, and an empty
 * list means that nothing was found. Two of its checks redraw parts and compare the markup before
 * and after, so calling it can change the drawing.
 */
import { withoutNamespaces } from '../../kavri/diagram/steady.testing'
import { EditorState } from '../../kavri/EditorState'
import { kavri } from '../../kavri/kavri'
import { agentOf, shapesIn } from '../../kavri/shape/agents'
import { Topic } from '../../kavri/tenum'
import { subscribe } from '../../kavri/topic'
import { firstDifference } from './outputs'

/** The random user's page has no host. */
const ANNOUNCED = /needs a host/i
/** Their ids say what they are, not which: nothing looks them up. */
const NAMED_BY_KIND = '.symbol-thumb-container, #kvr-measuring-tape-labels'
/**
 * Tested against an element's tag, id, attribute name and value together, so an id such as
 * "undefined-3" is reported too. The last alternative catches objects that were turned into
 * strings.
 */
const BROKEN_VALUE = /\b(NaN|undefined|Infinity)\b|\[object /

const text = (error: unknown): string =>
  error instanceof Error
    ? `${error.stack}${error.cause ? `\ncaused by ${text(error.cause)}` : ''}`
    : String(error)

/** Collects what the editor and the page report. */
export class Reports {
  private readonly found: string[] = []
  /**
   * Field initializers run before the constructor's body, so this is the function from before the
   * replacement, which `close` puts back.
   */
  private readonly consoleError = console.error
  /**
   * A field and not a method, because removing a listener takes the same function that was added.
   * Error events carry `error`, rejected promises `reason`.
   */
  private readonly onError = (event: Event) =>
    this.add('page', (event as ErrorEvent).error ?? (event as PromiseRejectionEvent).reason)

  constructor() {
    subscribe(Topic.exceptionOccurred, (error, number) => this.add(`error ${number ?? ''}`, error))
    console.error = (...values: unknown[]) => this.add('console', ...values)
    for (const type of ['error', 'unhandledrejection']) window.addEventListener(type, this.onError)
  }

  private add(source: string, ...values: unknown[]): void {
    const said = `${source}: ${values.map(text).join(' ')}`
    if (!ANNOUNCED.test(said)) this.found.push(said)
  }

  /**
   * Empties the list as it returns it, so each report is handed over once.
   */
  take(): string[] {
    return this.found.splice(0)
  }

  close(): void {
    console.error = this.consoleError
    for (const type of ['error', 'unhandledrejection']) window.removeEventListener(type, this.onError)
  }
}

/** What must hold at any time. */
export function findFaults(): string[] {
  // The two checks that redraw come last, so that values, ids and shapes are judged before a
  // redraw could mend them.
  return [...brokenValues(), ...doubleIds(), ...brokenShapes(), ...staleParts(), ...staleMarks()]
}

interface Decorated {
  refreshNonCoreElements?(): void
}

/** Texts, arrowheads and the like fit the shape that they belong to. */
function staleParts(): string[] {
  return allShapes().flatMap((shape) => {
    // Its label keeps a distance in pixels, so it follows the zoom.
    if (shape.matches('[kvr-agent="crosswalk"]:has(> [kvr-role="text"])')) return []
    const look = () => withoutNamespaces(shape.outerHTML)
    const before = look()
    // An agent without this method changes nothing here, and its shape passes.
    agentOf<Decorated>(shape).refreshNonCoreElements?.()
    return before === look() ? [] : [`stale parts: ${firstDifference(look(), before)}`]
  })
}

/** Marks and handles show the selected shapes as they are, in whatever order and but for rounding. */
function staleMarks(): string[] {
  if (EditorState.activeObserverName !== 'ready') return []
  // Sorting makes the order irrelevant, and rounding to six decimals hides arithmetic noise:
  // 11.9999999999 and 12 both read as 12.
  const look = () =>
    Array.from(document.querySelectorAll('#kvr-selmarks > *, #kvr-handles > *'), (one) => one.outerHTML)
      .sort()
      .join()
      .replace(/-?\d+\.\d+(e-\d+)?/g, (pixels) => String(Math.round(Number(pixels) * 1e6) / 1e6))
  const before = look()
  kavri.diagramManager.refreshSelectedShapes()
  return before === look() ? [] : [`stale marks: ${firstDifference(look(), before)}`]
}

function allShapes(): SVGElement[] {
  return kavri.diagramManager.getStoredLayers().flatMap(shapesIn)
}

function brokenValues(): string[] {
  const { svgroot } = kavri.diagramManager
  // `querySelectorAll` finds descendants only, so the root is added by hand.
  const attributes = [svgroot, ...svgroot.querySelectorAll('*')].flatMap((element) =>
    Array.from(
      element.attributes,
      ({ name, value }) => `${element.tagName} ${element.id} ${name}="${value}"`,
    ),
  )
  const fields = Array.from(
    document.querySelectorAll('input'),
    ({ className, value }) => `${className}: ${value}`,
  )
  return [...attributes, ...fields]
    .filter((value) => BROKEN_VALUE.test(value))
    .map((value) => `value ${value}`)
}

export function doubleIds(): string[] {
  const ids = Array.from(document.querySelectorAll(`[id]:not(${NAMED_BY_KIND})`), ({ id }) => id)
  const seen = new Set<string>()
  // `add` returns the set, which is truthy, so the first element with an id is filtered out and
  // each later one is reported: a, b, a, a gives two lines for a.
  return ids.filter((id) => seen.has(id) || !seen.add(id)).map((id) => `two elements have the id "${id}"`)
}

function brokenShapes(): string[] {
  const { diagramManager } = kavri
  const selected = diagramManager.idsSelectedShapes.filter((id) => !diagramManager.findById(id))
  const faults = selected.map((id) => `${id} is selected but gone`)
  for (const layer of diagramManager.getStoredLayers()) {
    for (const shape of shapesIn(layer)) {
      const metadata = Array.from(shape.children).findIndex(({ tagName }) => tagName === 'metadata')
      // A shape without metadata has the index -1 and passes.
      if (metadata > 0) faults.push(`the metadata of ${shape.id} isn't its first child`)
      if (!agentOf(shape).isInsideCanvasLimits()) faults.push(`${shape.id} lies outside the canvas`)
    }
  }
  return faults
}
