/*
 * Supplies tests with a table of named functions, each of which makes one sample shape and answers
 * its element. Nothing is drawn until an entry is called, and it then works on whatever drawing is
 * open. Shapes with a tool go through drawWith, which plays the mouse events of a user; the others
 * are built directly and mostly handed to the transactor by add. Tool entries carry the prefix
 * "tool ", so a tool and a direct sample of the same name don't overwrite each other.
 */
import { kavri } from '../kavri'
import { agentName, DrawStatus, role, surfaceType } from '../tenum'
import { GeomPoint } from '../utility/GeomPoint'
import { createSvgElement, setShapeStrokeSelectionLine } from '../utility/UtilitySvg'
import { agentOf } from './agents'
import { createRectangle } from './basic/closed/create'
import { createImage } from './basic/image/create'
import { createSegment } from './basic/line/create'
import { createOffsetArc } from './basic/offsetArc/create'
import { createPolyLine } from './basic/polyArc/create'
import { writeAttributes } from './elements'
import { measurementSamples } from './measurement/samples.testing'
import type { WithText } from './mixins/_MixinText'
import { createCurbReturnShape } from './road/curbReturn'
import { addStreetsWithCorner, sampleBorders } from './road/curbReturn/sample.testing'
import { createStreetShapeWithAxis } from './road/street/create'
import { createStreetLineStraightShape } from './road/street/tools/streetLines'
import { createStreetRoundaboutShape } from './road/street/tools/streetRoundabout'
import { createStreetTransitionShape } from './road/streetTransition/create'
import { shapeFactory } from './ShapeFactory'
import { structureSamples } from './structure/samples.testing'
import { createWrapper } from './symbol/cluster/create'
import { linearSamples } from './symbol/linear/samples.testing'
import { symbolSamples } from './symbol/samples.testing'
import type { ShapeAgent } from './types'

/**
 * A drag from here to TO spans 120 by 80 units. drawWith passes clones, because points can be
 * changed in place, as snapTo does, and a changed constant would move every later sample.
 */
const FROM = new GeomPoint(100, 50)
const TO = new GeomPoint(220, 130)

/** For tests: draws a shape with the tool, as a user would, into the open drawing. */
export function drawWith(tool: string): SVGElement {
  // A tool that is unknown or has no createShape throws here or on the next line, which is why the
  // table filters the factory first.
  const { createShape, postCreateShape } = shapeFactory[tool]!
  const shape = createShape!(FROM.clone())!
  const agent = agentOf(shape)
  agent.drawStart(FROM.clone())
  kavri.transactor.shapeDrawStart(shape)
  postCreateShape?.(shape)
  const to = { kavriUserPt: TO.clone() }
  agent.drawOnMouseMove(FROM.clone(), to)
  // A tool that answers CONTINUE isn't finished by one drag, as it takes more vertices, so drawOn
  // has to end it before the drawing is completed.
  if (agent.drawOnMouseUp(FROM.clone(), to) === DrawStatus.CONTINUE) drawOn(agent)
  kavri.diagramManager.shapesUnselectAll()
  // The selection is emptied first, so afterwards it holds the new shape alone or nothing,
  // whatever an earlier sample left selected.
  if (agent.mustSelectAfterDraw()) kavri.diagramManager.shapeSelectById(shape.id)
  agent.drawComplete()
  kavri.transactor.shapeDrawComplete(shape)
  // A text box takes in its edits until its text is entered.
  kavri.transactor.setUnfinishedShape()
  // Looked up by id, so the caller gets the element that the drawing holds once the transaction is
  // over.
  return kavri.diagramManager.findById(shape.id)!
}

/** Sets another vertex, and ends the drawing with a double click. */
function drawOn(agent: ShapeAgent): void {
  // The first press fixes the vertex at TO, the move leads to (130, 190), and two presses on that
  // same point make the double click.
  agent.drawOnMouseDown({ kavriUserPt: TO.clone() })
  const last = { kavriUserPt: new GeomPoint(130, 190) }
  agent.drawOnMouseMove(FROM.clone(), last)
  agent.drawOnMouseDown(last)
  agent.drawOnMouseDown(last)
}

/**
 * Answers the element it was given, so that a table entry can create and add in one expression.
 */
function add(shape: SVGElement): SVGElement {
  kavri.transactor.shapeAddOrdered(shape)
  return shape
}

/** No tool makes one: lassos come from files. */
function addLasso(): SVGElement {
  // The core starts as a rectangle of 0 by 0 at FROM. The end of a drag to TO is then played on
  // the agent, before the lasso joins the drawing.
  const lasso = createSvgElement('g', null, agentName.lasso)
  writeAttributes(lasso, { stroke: '#1E90FF', class: 'kvr-lasso-line', fill: 'none' })
  const core = lasso.appendChild(createRectangle(FROM, 0, 0, role.core))
  setShapeStrokeSelectionLine(core)
  agentOf(lasso).drawOnMouseUp(FROM, { kavriUserPt: TO })
  return add(lasso)
}

/**
 * The outline is 80 wide and 50 high, and the matrix moves it by (100, 50), so it covers (100, 50)
 * to (180, 100).
 */
function addSymbol(): SVGElement {
  const body = createSvgElement('g')
  body.innerHTML = '<path d="M0,0L80,0L80,30L40,50Z"/><rect x="10" y="5" width="20" height="10"/>'
  body.setAttribute('transform', 'matrix(1,0,0,1,100,50)')
  return add(createWrapper(body))
}

/**
 * The wrapper joins the drawing first, and only then gets its text.
 */
function addLabelled(): SVGElement {
  const shape = add(createWrapper(createRectangle(FROM, 80, 30)))
  agentOf<ShapeAgent & WithText>(shape).setTextContent('Two words')
  return shape
}

/**
 * The curve is flatter than its control point suggests: halfway along, y is 0.5 * 10 = 5, so it
 * fills 20 by 5.
 */
function addCurve(): SVGElement {
  const curve = createSvgElement('path', null, agentName.bezierQuadratic)
  curve.setAttribute('d', 'M0,0 Q10,10 20,0 Z')
  return add(curve)
}

/**
 * Takes the place of the streetRoundabout tool, which the table leaves out.
 */
function addRoundabout(): SVGElement {
  const circle = createStreetRoundaboutShape(FROM, 1000)
  return add(createStreetShapeWithAxis(circle, surfaceType.paved))
}

/** As it is after a paste. */
function addFreeTransition(): SVGElement {
  const ends = { startPoint: FROM, startEnd: false, stopPoint: new GeomPoint(700, 50), stopEnd: true }
  return add(createStreetTransitionShape({ startStreetKey: 0, stopStreetKey: 0, ...ends }))
}

/** For tests: one shape of each kind. Tools need no entry here: all of them are tried. */
export const samples: Record<string, () => SVGElement> = {
  ...Object.fromEntries(
    Object.entries(shapeFactory)
      .filter(([key, tool]) => tool?.createShape && !['streetRoundabout', 'symbolLinear'].includes(key))
      .map(([key]) => [`tool ${key}`, () => drawWith(key)]),
  ),
  ...measurementSamples,
  // Inlined as a data URL, so that the sample depends on no file and no network.
  picture: () => add(createImage('data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=', 120, 80)),
  symbol: addSymbol,
  ...symbolSamples,
  ...linearSamples,
  ...structureSamples,
  label: addLabelled,
  lasso: addLasso,
  line: () => add(createSegment(FROM, TO)),
  polyArc: () => add(createPolyLine([FROM, TO, new GeomPoint(130, 190)])!),
  offsetArc: () => add(createOffsetArc(FROM, TO)),
  bezierQuadratic: addCurve,
  roundabout: addRoundabout,
  'free transition': addFreeTransition,
  // The argument is evaluated first, so what addStreetsWithCorner sets up exists before the corner
  // is created.
  corner: () => add(createCurbReturnShape(addStreetsWithCorner(), sampleBorders)),
  'guide of a street': () => add(createStreetLineStraightShape(FROM, TO)),
  'guide of a roundabout': () => add(createWrapper(createStreetRoundaboutShape(FROM, 300))),
}
