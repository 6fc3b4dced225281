import '../shape/cluster'
import '../shape/closed/circle'
import '../shape/closed/ellipse'
import '../shape/closed/rect'
import '../shape/closed/square'
import '../shape/fallback'
import '../shape/group'
import '../shape/image'
import { createCircle, createEllipse, createRectangle, createSquare } from '../shape/create/closed'
import { createWrapper } from '../shape/create/cluster'

/** For tests: new shapes with a corner or centre at the place, about 100 inches large. */
export const testShapes = {
  rect: (x: number, y: number) => createWrapper(createRectangle({ x, y }, 100, 50)),
  square: (x: number, y: number) => createWrapper(createSquare({ x, y }, 100)),
  circle: (x: number, y: number) => createWrapper(createCircle({ x, y }, 100)),
  ellipse: (x: number, y: number) => createWrapper(createEllipse({ x, y }, 100, 50)),
}
