import type { PointLike } from '../../utility/GeomPoint'
import { createCircle, createEllipse, createRectangle, createSquare, createTextBox } from './closed/create'
import { createClosedPolyArc } from './closedPolyArc/create'
import { createSegment } from './line/create'
import { createOffsetArc } from './offsetArc/create'
import { createArc, createLine, createPolyArc } from './polyArc/create'

type Box = (corner: PointLike, width: number, height: number, role?: string | null) => SVGElement
type Path = (ptStart: PointLike, ptStop?: PointLike | null, role?: string | null) => SVGElement

/** The geometry that a tool's shapes are made around, for tools that draw a box open. */
export const boxGeometry = {
  textBox: createTextBox,
  rect: createRectangle,
  square: (corner, size, _height, role) => createSquare(corner, size, role),
  ellipse: createEllipse,
  circle: (center, diameter, _height, role) => createCircle(center, diameter, role),
} satisfies Record<string, Box>

/** The same for tools that draw from point to point. */
export const pathGeometry = {
  callout: createSegment,
  dimensionLine: createLine,
  line: createLine,
  arc: createArc,
  polyArc: createPolyArc,
  offsetArc: createOffsetArc,
  closedPolyArc: createClosedPolyArc,
} satisfies Record<string, Path>
