import { stretchLimits, Topic } from '../../tenum'
import { publish } from '../../topic'
import { agentOf, type ShapeAgent } from '../agents'
import { DiagramCoordinates } from './coordinates'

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

function enable(commands: string | string[], enabled: boolean): void {
  publish(Topic.editorActionEnable, commands, enabled)
}

/** Which commands the selection and the active layer allow. */
export abstract class DiagramEnabling extends DiagramCoordinates {
  idsSelectedShapes: string[] = []

  getSelectedShapes(): SVGElement[] {
    return this.idsSelectedShapes.map((shapeId) => this.findById(shapeId)).filter((shape) => shape !== null)
  }

  getSelectedAgents(): ShapeAgent[] {
    return this.getSelectedShapes().map(agentOf)
  }

  private someSelected(test: (agent: ShapeAgent) => unknown): boolean {
    return this.getSelectedAgents().some(test)
  }

  /** True for no shape at all. */
  private everySelected(test: (agent: ShapeAgent) => unknown): boolean {
    const agents = this.getSelectedAgents()
    return agents.length === this.idsSelectedShapes.length && agents.every(test)
  }

  private onlySelected(test: (agent: ShapeAgent) => unknown): boolean {
    return this.idsSelectedShapes.length === 1 && this.everySelected(test)
  }

  getEnableDelete(): boolean {
    return this.someSelected((agent) => agent.canDelete())
  }
  getEnableEditProperties(): boolean {
    return this.idsSelectedShapes.length > 0 && this.everySelected((agent) => agent.hasProperties())
  }
  getEnableGroup(): boolean {
    return this.idsSelectedShapes.length > 1 && this.everySelected((agent) => agent.isGroupable())
  }
  getEnableUngroup(): boolean {
    return this.onlySelected((agent) => agent.canUngroup())
  }
  getEnableEditText(): boolean {
    return this.onlySelected((agent) => agent.canAttachText())
  }
  getEnableArrange(): boolean {
    return this.someSelected((agent) => agent.canArrange())
  }
  getEnableFlip(): boolean {
    return this.idsSelectedShapes.length > 0 && this.getSelectedAgents().every((agent) => agent.canFlip())
  }
  getEnableChangeAspect(): boolean {
    return this.idsSelectedShapes.length > 0 && this.getSelectedAgents().every((agent) => agent.getCanRing())
  }
  getEnableAlign(): boolean {
    return this.idsSelectedShapes.length > 1
  }
  getEnableRotate(): boolean {
    return this.idsSelectedShapes.length > 0
  }
  getEnableStretching(): boolean {
    return this.onlySelected((agent) => agent.getStretchLimits() !== stretchLimits.fixed)
  }
  getEnableResizing(): boolean {
    return this.onlySelected((agent) => agent.getShowResizeHandles())
  }
  getEnableConnectStreets(): boolean {
    return this.everySelected((agent) => agent.canConnectWithStreets())
  }

  enableShapeActions(): void {
    enable(['cut', 'copy'], this.host.canCutCopy())
    enable('delete', this.getEnableDelete())
    enable('editProperties', this.getEnableEditProperties())
    enable('group', this.getEnableGroup())
    enable('ungroup', this.getEnableUngroup())
    enable('editText', this.getEnableEditText())
    enable(['bringToFront', 'sendToBack'], this.getEnableArrange())
    enable(['flipVertical', 'flipHorizontal'], this.getEnableFlip())
    const canChangeAspect = this.getEnableChangeAspect()
    enable('nextAspect', canChangeAspect)
    enable('previousAspect', canChangeAspect)
    enable(ALIGN, this.getEnableAlign())
    enable(ROTATE, this.getEnableRotate())
    enable('toggleStretching', this.getEnableStretching())
    enable('toggleResizing', this.getEnableResizing())
  }

  enableShapeAddActions(enabled: boolean): void {
    enable('paste', this.host.canPaste())
    enable(ADD_SHAPE, enabled)
  }

  enableStreetAddActions(enabled: boolean): void {
    for (const command of ADD_STREET) enable(command, enabled)
  }

  enableStructureAddActions(enabled: boolean): void {
    for (const command of ADD_STRUCTURE) enable(command, enabled)
  }
}
