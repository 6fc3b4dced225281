/*
 * Builds a table of drawing tools by key and puts it on `kavri`. Most entries pair a function that
 * makes a new shape with its kind, texts and, for some, the geometry it is made around; a few have
 * no such function. Entries that follow a pattern come from small builders, and the others are
 * written out. The texts are read from `nls` once, while the module loads, so a later change of
 * them doesn't reach the table.
 */
import { nls } from '../nls'
import type { GeomPoint } from '../utility/GeomPoint'
import { agentOf } from './agents'
import { Axial } from './basic/axial'
import { type AxialTool, createAxialShape } from './basic/axial/create'
import { createCalloutShape } from './basic/callout/create'
import { boxGeometry, pathGeometry } from './basic/toolGeometry'
import { kavri } from './engine'
import { createMeasuringTapeShape } from './measurement/tape/create'
import { createViewShape } from './measurement/view/create'
import { createCrosswalkShape } from './road/crosswalk/create'
import { createFreeStripeShape } from './road/freeStripe/create'
import { createParkingStallsShape } from './road/parkingStalls/create'
import {
  createStreetLineStraightShape,
  createStreetLinesClosedShape,
  createStreetLinesCurvedShape,
} from './road/street/tools/streetLines'
import { createRoundaboutGuide } from './road/street/tools/streetRoundabout'
import { createStructureMeasuredShape, createStructureShape } from './structure/building/create'
import { createCounterTopShape } from './structure/counterTop/create'
import { createStairsShape } from './structure/stairs/create'
import { type ClusterTool, createClusterShape } from './symbol/cluster/tools'
import { createLinearSymbolShape } from './symbol/linear/create'

/** Decides on which layers the tool's command is on. Tools without a command are parts of others. */
export type ToolKind = 'shape' | 'street' | 'structure' | 'no command'

/** A tool that draws shapes. */
export interface DrawTool {
  kind: ToolKind
  /**
   * Equal to the key under which the tool stands in `tools`. The type doesn't tie the two
   * together, so a new entry has to keep them in step.
   */
  shapeKey: string
  /**
   * Missing for some tools of the kind 'no command', so a caller that shows names must allow for
   * undefined.
   */
  shapeName?: string
  toolTip?: string
  /** A new shape at the point, not yet in the drawing. The last argument is what the tool was asked for with. */
  createShape?(ptStart: GeomPoint, ptStop?: GeomPoint, template?: unknown): SVGElement | undefined
  /** The geometry element that the tool's shapes are made around. */
  createGeometry?: (typeof boxGeometry)[BoxTool] | (typeof pathGeometry)[PathTool]
  /** Runs once drawing has begun on the new shape. */
  postCreateShape?(shape: SVGElement): void
}

/**
 * Taken from the geometry tables themselves, so a geometry added there is accepted by
 * `createGeometry` without a change here.
 */
type BoxTool = keyof typeof boxGeometry
type PathTool = keyof typeof pathGeometry
type ShapeText = keyof typeof nls.nls_Shapes

/**
 * One key picks the name, the geometry and what `createClusterShape` makes, which is why it has to
 * be both a `ClusterTool` and a text key. For example, `clusterTool('rect', 'rectDesc')` has the
 * `shapeKey` 'rect', the name `nls_Shapes.rect` and the tooltip `nls_Shapes.rectDesc`. The
 * geometry is looked up in both tables merged; if both had the key, `pathGeometry` would win,
 * being spread last.
 */
function clusterTool(key: ClusterTool & ShapeText, toolTip: ShapeText): DrawTool {
  return {
    kind: 'shape',
    shapeKey: key,
    shapeName: nls.nls_Shapes[key],
    toolTip: nls.nls_Shapes[toolTip],
    // Binds the key, which `createClusterShape` takes first. A template passed to the tool is
    // dropped here.
    createShape: (pt, ptStop) => createClusterShape(key, pt, ptStop),
    createGeometry: { ...boxGeometry, ...pathGeometry }[key],
  }
}

/**
 * Like `clusterTool`, but for axial shapes, whose geometry comes from `pathGeometry` alone.
 */
function lineTool(key: AxialTool & ShapeText, toolTip: ShapeText): DrawTool {
  return {
    kind: 'shape',
    shapeKey: key,
    shapeName: nls.nls_Shapes[key],
    toolTip: nls.nls_Shapes[toolTip],
    createShape: (pt, ptStop) => createAxialShape(key, pt, ptStop),
    createGeometry: pathGeometry[key],
  }
}

/**
 * For tools that bring their own creation function. It is stored unwrapped and so also receives
 * the template, and no geometry is set. The key must have a text of its own; `structureMeasured`
 * therefore passes 'structure' to share that name and replaces `shapeKey` afterwards.
 */
function namedTool(
  kind: ToolKind,
  key: ShapeText,
  toolTip: ShapeText,
  createShape: DrawTool['createShape'],
): DrawTool {
  return {
    kind,
    shapeKey: key,
    shapeName: nls.nls_Shapes[key],
    toolTip: nls.nls_Shapes[toolTip],
    createShape,
  }
}

/**
 * The street tools share this name and tooltip, so only `shapeKey` tells them apart.
 */
const { street, streetDesc } = nls.nls_Shapes

/** These draw guides, which become streets when they are complete. */
const streetTool = (shapeKey: string, createShape: DrawTool['createShape']): DrawTool => ({
  kind: 'street',
  shapeKey,
  shapeName: street,
  toolTip: streetDesc,
  createShape,
})

/**
 * `satisfies` checks each entry against `DrawTool` but keeps the literal keys, from which
 * `ToolName` is derived. A type annotation with `Record<string, DrawTool>` would widen that name
 * to any string.
 */
const tools = {
  textBox: clusterTool('textBox', 'textBoxDesc'),
  callout: {
    kind: 'shape',
    shapeKey: 'callout',
    shapeName: nls.nls_Shapes.callout,
    toolTip: nls.nls_Shapes.calloutDesc,
    createShape: createCalloutShape,
    createGeometry: pathGeometry.callout,
  },
  dimensionLine: {
    ...lineTool('dimensionLine', 'dimensionLineDesc'),
    // Passing `Axial` makes `agentOf` throw if the shape's agent is of another class, instead of
    // failing later inside the setup.
    postCreateShape: (shape) => agentOf(shape, Axial).setupDimensionLine(),
  },
  line: lineTool('line', 'lineDesc'),
  arc: lineTool('arc', 'arcDesc'),
  polyArc: lineTool('polyArc', 'polyArcDesc'),
  rect: clusterTool('rect', 'rectDesc'),
  square: clusterTool('square', 'squareDesc'),
  ellipse: clusterTool('ellipse', 'ellipseDesc'),
  circle: clusterTool('circle', 'circleDesc'),
  closedPolyArc: clusterTool('closedPolyArc', 'closedPolyArcDesc'),
  offsetArc: { kind: 'no command', shapeKey: 'offsetArc', createGeometry: pathGeometry.offsetArc },
  crosswalk: {
    kind: 'street',
    shapeKey: 'crosswalk',
    shapeName: nls.nls_Shapes.crosswalk,
    toolTip: nls.nls_Shapes.crosswalkDesc,
    createShape: createCrosswalkShape,
  },
  freeStripe: {
    kind: 'street',
    shapeKey: 'freeStripe',
    shapeName: nls.nls_Shapes.stripe,
    toolTip: nls.nls_Shapes.stripeDesc,
    createShape: createFreeStripeShape,
    createGeometry: pathGeometry.line,
  },
  parkingStalls: {
    kind: 'street',
    shapeKey: 'parkingStalls',
    shapeName: nls.nls_Shapes.parkingStalls,
    toolTip: nls.nls_Shapes.parkingStallsDesc,
    createShape: createParkingStallsShape,
    createGeometry: pathGeometry.line,
  },
  structure: namedTool('structure', 'structure', 'structureDesc', createStructureShape),
  structureMeasured: {
    ...namedTool('structure', 'structure', 'structureMeasuredDesc', createStructureMeasuredShape),
    shapeKey: 'structureMeasured',
  },
  stairs: namedTool('structure', 'stairs', 'stairsDesc', createStairsShape),
  counterTop: namedTool('structure', 'counterTop', 'counterTopDesc', createCounterTopShape),
  streetStraight: streetTool('streetStraight', createStreetLineStraightShape),
  streetCurved: streetTool('streetCurved', createStreetLinesCurvedShape),
  streetClosed: streetTool('streetClosed', createStreetLinesClosedShape),
  streetRoundabout: streetTool('streetRoundabout', createRoundaboutGuide),
  measuringTape: namedTool('shape', 'measuringTape', 'measuringTapeDesc', createMeasuringTapeShape),
  view: namedTool('no command', 'view', 'viewDesc', createViewShape),
  symbolLinear: {
    kind: 'no command',
    shapeKey: 'symbolLinear',
    createShape: createLinearSymbolShape,
    createGeometry: pathGeometry.polyArc,
  },
  image: { kind: 'no command', shapeKey: 'image' },
  bezierQuadratic: { kind: 'no command', shapeKey: 'bezierQuadratic', shapeName: 'bezierQuadratic' },
} satisfies Readonly<Record<string, DrawTool>>

/**
 * Names known at compile time. `shapeFactory` is indexed by any string instead, so a lookup there
 * can give undefined and has to be checked.
 */
export type ToolName = keyof typeof tools

/** The drawing tools by the key that their commands name: "draw_rect" draws with `rect`. */
export const shapeFactory: Readonly<Record<string, Readonly<DrawTool> | undefined>> = Object.freeze(tools)

/**
 * Adds the property to the type only; the assignment below supplies the value.
 */
declare module '../kavri' {
  interface Kavri {
    shapeFactory: typeof shapeFactory
  }
}
// Runs when this module is first imported, so code that reads the property must run after that.
// The freeze is shallow: entries can't be added or replaced, but the fields within an entry are
// read-only by type alone.
kavri.shapeFactory = shapeFactory
