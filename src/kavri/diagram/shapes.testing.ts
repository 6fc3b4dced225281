/*
 * Makes basic shapes for tests, each put in a wrapper before it is handed out. The imports without
 * names run for their side effects. Nothing here adds a shape to a layer, so the caller has to.
 */
import '../shape/symbol/cluster'
import '../shape/basic/closed/circle'
import '../shape/basic/closed/ellipse'
import '../shape/basic/closed/rect'
import '../shape/basic/closed/square'
import '../shape/fallback'
import '../shape/symbol/group'
import '../shape/basic/image'
import { createCircle, createEllipse, createRectangle, createSquare } from '../shape/basic/closed/create'
import { createWrapper } from '../shape/symbol/cluster/create'

/** For tests: new shapes with a corner or centre at the place, about 100 inches large. */
export const testShapes = {
  // Half as high as it is wide.
  rect: (x: number, y: number) => createWrapper(createRectangle({ x, y }, 100, 50)),
  square: (x: number, y: number) => createWrapper(createSquare({ x, y }, 100)),
  circle: (x: number, y: number) => createWrapper(createCircle({ x, y }, 100)),
  ellipse: (x: number, y: number) => createWrapper(createEllipse({ x, y }, 100, 50)),
}
