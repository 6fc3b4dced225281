import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { id } from '../../tenum'
import { GeomRect } from '../../utility/GeomRect'
import type { Sides } from './limits'

/** How far the dimension lines of buildings, which have one size at any zoom, reach beyond the rectangle. */
export function marksBeyond({ left, top, right, bottom }: GeomRect): Sides {
  const { diagramManager } = kavri
  const all = new GeomRect({ x: left, y: bottom }, { x: right, y: top })
  for (const shape of diagramManager.findStructureShapes()) {
    const marks = agentOf(shape).isVisible() && agentOf(shape).getSelectionMarksShape()
    if (!marks) continue
    diagramManager.findById(id.selMarksGroup)?.append(marks)
    all.AccumRect(new GeomRect((marks as SVGGraphicsElement).getBBox()))
    marks.remove()
  }
  const pixels = (inches: number) => inches / diagramManager.getUserUnitsPerPixel()
  return {
    left: pixels(left - all.left),
    top: pixels(all.top - top),
    right: pixels(all.right - right),
    bottom: pixels(bottom - all.bottom),
  }
}

/** The round buttons that float in a corner of the drawing. */
export function findFloatingButtons(): Sides | undefined {
  const box = document.getElementById(id.autoDrawControls)?.getBoundingClientRect()
  if (!box?.width) return undefined
  const { x, y } = kavri.diagramManager.domPosition
  return { left: box.left - x, top: box.top - y, right: box.right - x, bottom: box.bottom - y }
}
