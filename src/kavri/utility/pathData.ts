/** One command of a path, in absolute coordinates. Its point, where it has one, is the end point. */
export type PathItem =
  | { type: 'M' | 'L'; x: number; y: number }
  | ArcItem
  | { type: 'Q'; x1: number; y1: number; x: number; y: number }
  | { type: 'C'; x1: number; y1: number; x2: number; y2: number; x: number; y: number }
  | { type: 'Z' }

export interface ArcItem {
  type: 'A'
  r1: number
  r2: number
  angle: number
  largeArcFlag: boolean
  sweepFlag: boolean
  x: number
  y: number
}

const ARGUMENTS: Record<string, number> = { M: 2, L: 2, H: 1, V: 1, A: 7, Q: 4, T: 2, C: 6, S: 4, Z: 0 }

const COMMAND = /[\s,]*([MLHVAQTCSZ])/iy
const NUMBER = /[\s,]*([-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?)/iy
/** The two flags of an arc may be written without anything between them. */
const FLAG = /[\s,]*([01])/y

/**
 * Reads path data: absolute items, whatever way they were written in. Like the page, keeps what comes
 * before a fault in the text. The result is a fresh list; `readPath` shares one for each text.
 */
export function parsePath(text: string): PathItem[] {
  const items: PathItem[] = []
  const pen = new Pen()
  let at = 0

  const next = (pattern: RegExp): string | undefined => {
    pattern.lastIndex = at
    const match = pattern.exec(text)
    if (match) at = pattern.lastIndex
    return match?.[1]
  }

  const nextArguments = (type: string): number[] | undefined => {
    const numbers: number[] = []
    for (let i = 0; i < ARGUMENTS[type]; i++) {
      const number = next(type === 'A' && (i === 3 || i === 4) ? FLAG : NUMBER)
      if (number === undefined) return undefined
      numbers.push(Number(number))
    }
    return numbers
  }

  for (let command = next(COMMAND); command; command = next(COMMAND)) {
    let type = command.toUpperCase()
    const relative = command !== type
    if (items.length === 0 && type !== 'M') break
    let numbers = nextArguments(type)
    if (!numbers) break
    do {
      items.push(pen.draw(type, numbers, relative))
      // Further points after a move are lines.
      if (type === 'M') type = 'L'
      numbers = type === 'Z' ? undefined : nextArguments(type)
    } while (numbers)
  }
  return items
}

/** Follows the current point, so that relative and shortened commands become plain ones. */
class Pen {
  private x = 0
  private y = 0
  private startX = 0
  private startY = 0
  private last: PathItem | undefined

  draw(type: string, n: number[], relative: boolean): PathItem {
    const dx = relative ? this.x : 0
    const dy = relative ? this.y : 0
    const item = this.itemOf(type, n, dx, dy)
    if (item.type === 'Z') {
      this.x = this.startX
      this.y = this.startY
    } else {
      this.x = item.x
      this.y = item.y
    }
    if (item.type === 'M') {
      this.startX = item.x
      this.startY = item.y
    }
    this.last = item
    return item
  }

  private itemOf(type: string, n: number[], dx: number, dy: number): PathItem {
    switch (type) {
      case 'H':
        return { type: 'L', x: n[0] + dx, y: this.y }
      case 'V':
        return { type: 'L', x: this.x, y: n[0] + dy }
      case 'A':
        return {
          type: 'A',
          r1: n[0],
          r2: n[1],
          angle: n[2],
          largeArcFlag: n[3] === 1,
          sweepFlag: n[4] === 1,
          x: n[5] + dx,
          y: n[6] + dy,
        }
      case 'Q':
        return { type: 'Q', x1: n[0] + dx, y1: n[1] + dy, x: n[2] + dx, y: n[3] + dy }
      case 'T':
        return { type: 'Q', ...this.mirroredControl('Q'), x: n[0] + dx, y: n[1] + dy }
      case 'C':
        return {
          type: 'C',
          x1: n[0] + dx,
          y1: n[1] + dy,
          x2: n[2] + dx,
          y2: n[3] + dy,
          x: n[4] + dx,
          y: n[5] + dy,
        }
      case 'S':
        return {
          type: 'C',
          ...this.mirroredControl('C'),
          x2: n[0] + dx,
          y2: n[1] + dy,
          x: n[2] + dx,
          y: n[3] + dy,
        }
      case 'Z':
        return { type: 'Z' }
      default:
        return { type: type as 'M' | 'L', x: n[0] + dx, y: n[1] + dy }
    }
  }

  /** First control point of a curve that goes on smoothly from one of the same kind. */
  private mirroredControl(type: 'Q' | 'C'): { x1: number; y1: number } {
    const last = this.last
    if (last?.type !== type) return { x1: this.x, y1: this.y }
    const control = last.type === 'C' ? { x: last.x2, y: last.y2 } : { x: last.x1, y: last.y1 }
    return { x1: 2 * this.x - control.x, y1: 2 * this.y - control.y }
  }
}

/** Path data that reads back to the same numbers. */
export function writePath(items: readonly PathItem[]): string {
  return items.map(itemText).join(' ')
}

function itemText(item: PathItem): string {
  switch (item.type) {
    case 'Z':
      return 'Z'
    case 'A':
      return `A${item.r1} ${item.r2} ${item.angle} ${+item.largeArcFlag} ${+item.sweepFlag} ${item.x},${item.y}`
    case 'Q':
      return `Q${item.x1},${item.y1} ${item.x},${item.y}`
    case 'C':
      return `C${item.x1},${item.y1} ${item.x2},${item.y2} ${item.x},${item.y}`
    default:
      return `${item.type}${item.x},${item.y}`
  }
}

/** Keeps the results of a function of a text: up to twice `size` of those asked for last. */
export function cachedByText<Result>(
  compute: (text: string) => Result,
  size = 4096,
): (text: string) => Result {
  let recent = new Map<string, Result>()
  let older = new Map<string, Result>()
  return (text) => {
    let result = recent.get(text)
    if (result === undefined) {
      result = older.get(text) ?? compute(text)
      if (recent.size >= size) {
        older = recent
        recent = new Map()
      }
      recent.set(text, result)
    }
    return result
  }
}

/** The items of the path data, shared by all callers: copy them before a change. */
export const readPath: (text: string) => readonly Readonly<PathItem>[] = cachedByText(parsePath)
