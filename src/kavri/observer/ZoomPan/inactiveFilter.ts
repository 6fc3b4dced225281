import { kavri } from '../../kavri'
import { id } from '../../tenum'
import { GeomRect } from '../../utility/GeomRect'
import type { Matrix } from '../../utility/Matrix'

/**
 * Greys out inactive layers where the view shows them, and not beyond: the larger its area, the longer the
 * filter takes. The margin is a fraction of the view's size.
 */
export function coverWithFilter(view: Matrix, margin = 0): void {
  const filter = kavri.diagramManager.findById(id.inactiveLayerFilter)
  const { w, h } = kavri.diagramManager.domPosition
  const toDiagram = view.inverse()
  const corner = toDiagram.apply({ x: -margin * w, y: -margin * h })
  const opposite = toDiagram.apply({ x: (1 + margin) * w, y: (1 + margin) * h })
  const covered = new GeomRect(corner, opposite)
  const box = { x: covered.left, y: covered.bottom, width: covered.Width(), height: covered.Height() }
  for (const [name, value] of Object.entries(box)) filter?.setAttribute(name, String(value))
}
