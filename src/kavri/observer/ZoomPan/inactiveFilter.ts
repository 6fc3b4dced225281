import { kavri } from '../../kavri'
import { writeAttributes } from '../../shape/elements'
import { id } from '../../tenum'
import { GeomRect } from '../../utility/GeomRect'
import type { Matrix } from '../../utility/Matrix'

/**
 * Greys out inactive layers where the view shows them, and not beyond: the larger its area, the longer the
 * filter takes. The margin is in pixels.
 */
export function coverWithFilter(view: Matrix, margin: number): void {
  const filter = kavri.diagramManager.findById(id.inactiveLayerFilter)
  const { w, h } = kavri.diagramManager.domPosition
  const toDiagram = view.inverse()
  const corner = toDiagram.apply({ x: -margin, y: -margin })
  const opposite = toDiagram.apply({ x: w + margin, y: h + margin })
  const covered = new GeomRect(corner, opposite)
  const box = { x: covered.left, y: covered.bottom, width: covered.Width(), height: covered.Height() }
  if (filter) writeAttributes(filter, box)
}
