import { type StreetIntersectionLocation, streetBreakLineType, streetIntersectionLocation } from '../../tenum'
import { type BreakLine, untwisted } from './breakLine'

/** A stretch of a street that an intersection takes up; without a line it reaches the street's end. */
export interface AreaSpan {
  start?: BreakLine
  stop?: BreakLine
  location: StreetIntersectionLocation
}

const { streetStart, streetStop, streetMid, streetBothEnds } = streetIntersectionLocation

/** Pairs each line that begins an area with the one that ends it, in their order along the street. */
export function findSpans(lines: readonly BreakLine[], isClosed: boolean): AreaSpan[] {
  const spans = new SpanWalk(lines).spans
  const [first, last] = [spans[0], spans.at(-1)]
  if (!isClosed || spans.length < 2 || first.location !== streetStart || last?.location !== streetStop) {
    return spans
  }
  return [...spans.slice(1, -1), { start: last.start, stop: first.stop, location: streetBothEnds }]
}

class SpanWalk {
  readonly spans: AreaSpan[] = []
  private open?: BreakLine
  private close?: BreakLine
  /** The cross streets of every crossing that has begun and not ended. */
  private readonly crossings: (readonly number[])[] = []
  private hasUnmatched = false

  constructor(private readonly lines: readonly BreakLine[]) {
    for (const line of lines) {
      if (line.closes) this.endAt(line)
      else this.beginAt(line)
    }
    if (this.crossings.length === 0 || !this.open) return
    if (this.close && !leadsOn(this.close)) this.add(this.open, this.close)
    else this.add(this.open)
  }

  private beginAt(line: BreakLine): void {
    if (this.crossings.length === 0 || !this.open) {
      this.open = line
      this.close = undefined
    }
    this.crossings.push(line.crossStreetKeys)
    if (!this.hasMatch(line)) this.hasUnmatched = true
  }

  private endAt(line: BreakLine): void {
    this.close = line
    if (!this.leave(line)) this.endUnmatched(line)
    if (this.crossings.length === 0 && this.close) this.finish(this.close)
    if (this.close && this.hasMatch(this.close)) this.close = undefined
  }

  /** The line ends no crossing that has begun. */
  private endUnmatched(line: BreakLine): void {
    const { open } = this
    if (this.hasMatch(line) || !open || this.hasMatch(open)) {
      if (!this.hasUnmatched) this.open = undefined
      return
    }
    this.leave(open)
    if (this.crossings.length === 0) this.addBetween(open, line)
  }

  private finish(close: BreakLine): void {
    if (!this.open || leadsOn(this.open)) this.add(undefined, close)
    else if (leadsOn(close)) this.add(this.open)
    else this.addBetween(this.open, close)
  }

  private leave(line: BreakLine): boolean {
    const index = this.crossings.findIndex((keys) => shareStreet(keys, line.crossStreetKeys))
    if (index >= 0) this.crossings.splice(index, 1)
    return index >= 0
  }

  private hasMatch(line: BreakLine): boolean {
    return this.lines.some(
      (other) => other !== line && shareStreet(other.crossStreetKeys, line.crossStreetKeys),
    )
  }

  private addBetween(start: BreakLine, stop: BreakLine): void {
    this.add(start, stop)
    this.open = undefined
    this.close = undefined
  }

  private add(start?: BreakLine, stop?: BreakLine): void {
    if (start && stop) {
      this.spans.push({ start: untwisted(start, stop), stop: untwisted(stop, start), location: streetMid })
    } else this.spans.push({ start, stop, location: start ? streetStop : streetStart })
  }
}

function shareStreet(a: readonly number[], b: readonly number[]): boolean {
  return a.some((key) => b.includes(key))
}

/** The area goes on into a connected shape. */
function leadsOn({ type }: BreakLine): boolean {
  return type === streetBreakLineType.opposingCurbReturnsDifferentStreets
}
