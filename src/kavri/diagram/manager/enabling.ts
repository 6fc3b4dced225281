import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { ToolKind } from '../../shape/ShapeFactory'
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

/** The commands of the tools of that kind; a drawing may be opened without any tools. */
const drawing = (kind: ToolKind): string[] =>
  Object.entries(kavri.shapeFactory ?? {}).flatMap(([key, tool]) =>
    tool?.kind === kind ? `draw_${key}` : [],
  )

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
    return this.getSelectedShapes().map((shape) => agentOf(shape))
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
    enable([...drawing('shape'), 'draw_symbol', 'imageImport'], enabled)
  },

  enableStreetAddActions(enabled: boolean): void {
    enable([...drawing('street'), 'draw_stripeEraser'], enabled)
  },

  enableStructureAddActions(enabled: boolean): void {
    enable(drawing('structure'), enabled)
  },
} satisfies ThisType<DiagramManager>
