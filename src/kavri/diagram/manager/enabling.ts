import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { ShapeAgent } from '../../shape/types'
import { stretchLimits, Topic } from '../../tenum'
import { publish } from '../../topic'
import type { DiagramManager } from '.'

const ALIGN = ['align_Top', 'align_Bottom', 'align_Right', 'align_Left', 'align_Middle', 'align_Center']

const ROTATE = [
  'rotate',
  'rotateCounterClockwise',
  'rotateClockwise',
  'rotateRight10',
  'rotateRight45',
  'rotateRight90',
  'rotateLeft10',
  'rotateLeft45',
  'rotateLeft90',
  'rotate180',
]

const ADD_SHAPE = [
  'draw_textBox',
  'draw_callout',
  'draw_dimensionLine',
  'draw_measuringTape',
  'draw_line',
  'draw_rect',
  'draw_arc',
  'draw_polyArc',
  'draw_closedPolyArc',
  'draw_ellipse',
  'draw_square',
  'draw_circle',
  'draw_symbol',
  'imageImport',
]

const ADD_STREET = [
  'draw_streetStraight',
  'draw_streetRoundabout',
  'draw_streetClosed',
  'draw_streetCurved',
  'draw_freeStripe',
  'draw_crosswalk',
  'draw_parkingStalls',
  'draw_stripeEraser',
]

const ADD_STRUCTURE = ['draw_structure', 'draw_structureMeasured', 'draw_counterTop', 'draw_stairs']

const selected = (): ShapeAgent[] => kavri.diagramManager.getSelectedAgents()

function enable(commands: string | string[], enabled: boolean): void {
  publish(Topic.editorActionEnable, commands, enabled)
}

/** Which commands the selection and the active layer allow. */
export const enabling = {
  getSelectedShapes(): SVGElement[] {
    return this.idsSelectedShapes.map((shapeId) => this.findById(shapeId)).filter((shape) => shape !== null)
  },

  getSelectedAgents(): ShapeAgent[] {
    return this.getSelectedShapes().map(agentOf)
  },

  // Each of these takes the selected shapes from callers that have them at hand.

  getEnableDelete(shapes = selected()): boolean {
    return shapes.some((shape) => shape.canDelete())
  },
  getEnableArrange(shapes = selected()): boolean {
    return shapes.some((shape) => shape.canArrange())
  },
  getEnableEditProperties(shapes = selected()): boolean {
    return shapes.length > 0 && shapes.every((shape) => shape.hasProperties())
  },
  getEnableFlip(shapes = selected()): boolean {
    return shapes.length > 0 && shapes.every((shape) => shape.canFlip())
  },
  getEnableChangeAspect(shapes = selected()): boolean {
    return shapes.length > 0 && shapes.every((shape) => shape.getCanRing())
  },
  getEnableRotate(shapes = selected()): boolean {
    return shapes.length > 0
  },
  getEnableAlign(shapes = selected()): boolean {
    return shapes.length > 1
  },
  getEnableGroup(shapes = selected()): boolean {
    return shapes.length > 1 && shapes.every((shape) => shape.isGroupable())
  },
  getEnableUngroup(shapes = selected()): boolean {
    return shapes.length === 1 && shapes[0].canUngroup()
  },
  getEnableEditText(shapes = selected()): boolean {
    return shapes.length === 1 && shapes[0].canAttachText()
  },
  getEnableStretching(shapes = selected()): boolean {
    return shapes.length === 1 && shapes[0].getStretchLimits() !== stretchLimits.fixed
  },
  getEnableResizing(shapes = selected()): boolean {
    return shapes.length === 1 && shapes[0].getShowResizeHandles()
  },
  getEnableConnectStreets(shapes = selected()): boolean {
    return shapes.every((shape) => shape.canConnectWithStreets())
  },

  enableShapeActions(): void {
    const shapes = this.getSelectedAgents()
    enable(['cut', 'copy'], this.host.canCutCopy())
    enable('delete', this.getEnableDelete(shapes))
    enable('editProperties', this.getEnableEditProperties(shapes))
    enable('group', this.getEnableGroup(shapes))
    enable('ungroup', this.getEnableUngroup(shapes))
    enable('editText', this.getEnableEditText(shapes))
    enable(['bringToFront', 'sendToBack'], this.getEnableArrange(shapes))
    enable(['flipVertical', 'flipHorizontal'], this.getEnableFlip(shapes))
    const canChangeAspect = this.getEnableChangeAspect(shapes)
    enable('nextAspect', canChangeAspect)
    enable('previousAspect', canChangeAspect)
    enable(ALIGN, this.getEnableAlign(shapes))
    enable(ROTATE, this.getEnableRotate(shapes))
    enable('toggleStretching', this.getEnableStretching(shapes))
    enable('toggleResizing', this.getEnableResizing(shapes))
  },

  enableShapeAddActions(enabled: boolean): void {
    enable('paste', this.host.canPaste())
    enable(ADD_SHAPE, enabled)
  },

  enableStreetAddActions(enabled: boolean): void {
    for (const command of ADD_STREET) enable(command, enabled)
  },

  enableStructureAddActions(enabled: boolean): void {
    for (const command of ADD_STRUCTURE) enable(command, enabled)
  },
} satisfies ThisType<DiagramManager>
