import { randomNumbers } from '../../streets/engine/randomStreets.testing'
import { GeomLine } from '../../utility/GeomLine'
import { GeomPoint } from '../../utility/GeomPoint'

const text = ({ x, y }: GeomPoint) => `${Math.round(x)},${Math.round(y)}`

function ahead({ x, y }: GeomPoint, heading: number, feet: number): GeomPoint {
  return new GeomPoint(x + feet * Math.cos(heading), y + feet * Math.sin(heading))
}

/**
 * For tests: a few roads as `drawStreets` reads them. Each is a chain of straight, bent and curved streets
 * of all widths with transitions between them; some end on another one, and some pass over one.
 */
export function randomTown(seed: number): string[] {
  const next = randomNumbers(seed)
  const around = (reach: number) => next(2 * reach) - reach
  const lines: string[] = []
  const straight: GeomLine[] = []
  const roads = 2 + Math.floor(next(3))
  for (let road = 0; road < roads; road++) {
    const count = 1 + Math.floor(next(3))
    const earlier = [...straight]
    const main = next(3) < 1 ? earlier[Math.floor(next(earlier.length))] : undefined
    let heading = next(2 * Math.PI)
    let start =
      main?.getPointAtPercent(0.2 + next(0.6)) ??
      ahead(new GeomPoint(around(90), around(90)), heading, 50 - 130 * count)
    for (let i = 0; i < count; i++) {
      const [length, kind, turn] = [70 + next(130), next(4), around(0.7)]
      const middle = ahead(start, heading, length / 2)
      if (kind < 2) heading += turn
      const stop = ahead(middle, heading, length / 2)
      const radius = Math.round(length / 2 / Math.tan(Math.abs(turn) / 2 + 0.001))
      const way =
        kind < 1 ? `L${text(middle)} L` : kind < 2 ? `A${radius},${radius} 0 0 ${turn > 0 ? 1 : 0} ` : 'L'
      const wishes = [`M${text(start)} ${way}${text(stop)}`, `lanes ${1 + Math.floor(next(6))}`]
      if (next(6) < 1) wishes.push('grass')
      if (i > 0) wishes.push(`joins ${lines.length}`)
      const chord = new GeomLine(start, stop)
      const crossing = earlier.map((other) => chord.getPointIntersect(other)).find(Boolean)
      if (crossing && !(main && i === 0) && next(2) < 1) wishes.push(`over ${text(crossing)}`)
      lines.push(wishes.join(' | '))
      straight.push(chord)
      const bend = around(0.8)
      start = ahead(stop, heading + bend / 2 + around(0.15), 60 + next(60))
      heading += bend
    }
  }
  return lines
}
