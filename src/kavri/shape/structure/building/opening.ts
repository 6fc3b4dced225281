import garagePicture from '../../../resource/shapes/Add_9_Ft_Single_Garage_Door.svg?raw'
import windowPicture from '../../../resource/shapes/Add_24in_Window.svg?raw'
import doorPicture from '../../../resource/shapes/Add_30in_Door.svg?raw'
import doorwayPicture from '../../../resource/shapes/Add_30in_Doorway.svg?raw'
import pocketPicture from '../../../resource/shapes/Add_30in_Pocket_Door_Right.svg?raw'
import frenchPicture from '../../../resource/shapes/Add_48in_French_Door.svg?raw'
import slidingPicture from '../../../resource/shapes/Add_60in_Sliding_Door.svg?raw'
import { agentName, kvrMeta, strokePattern } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { getStrokePattern } from '../../../utility/UtilitySvg'
import {
  dragOpeningHandle,
  flippedPocket,
  garageHeight,
  type OpeningPart,
  openingBox,
  openingHandles,
  openingOutline,
  openingParts,
  showsOverhead,
  withHeight,
} from '../../../walls/doors'
import { openingCopyOptions } from '../../../walls/drops'
import type { Offset } from '../../../walls/lines'
import {
  movedOpening,
  type Opening,
  type OpeningKind,
  openingKinds,
  openingWidth,
  withWidth,
} from '../../../walls/openings'
import type { Plan } from '../../../walls/Plan'
import type { WallDrag } from '../../../walls/wallDrags'
import { childAgents, registerShape } from '../../agents'
import { PolyArc } from '../../basic/polyArc'
import type { DragHandleDef } from '../../DragHandleDef'
import { type DerivedPart, reconcileParts } from '../../parts'
import type { HandleDrag } from '../../snapping'
import { ADD_OPENING, StructureComponent } from './component'
import { createPath } from './guides'

/** What follows the pointer while a copy is dragged. */
const PICTURES: Readonly<Record<OpeningKind, string>> = {
  [agentName.structureWallOpening]: doorwayPicture,
  [agentName.structureDoorStandard]: doorPicture,
  [agentName.structureDoorFrench]: frenchPicture,
  [agentName.structureDoorPocket]: pocketPicture,
  [agentName.structureDoorSliding]: slidingPicture,
  [agentName.structureDoorGarage]: garagePicture,
  [agentName.structureWindowStandard]: windowPicture,
}

/** Stored under the names that they have in the record. */
const NUMBERS = [
  kvrMeta.key,
  kvrMeta.parentWallKey,
  kvrMeta.positionPct,
  kvrMeta.length,
  kvrMeta.depth,
  kvrMeta.openAtStart,
  kvrMeta.openAtStop,
  kvrMeta.pctDoorOpen1,
  kvrMeta.pctDoorOpen2,
  kvrMeta.doorPositionPct,
  kvrMeta.doorHeight,
] as const satisfies (keyof Opening)[]
const FLAGS = [kvrMeta.wallOpeningAtStart, kvrMeta.showOverhead] as const satisfies (keyof Opening)[]

/** A doorway, a door or a window: its agent name tells which, and `walls/doors` what that means. */
export class StructureWallOpening extends StructureComponent {
  private get kind(): OpeningKind {
    return this.getAgentName() as OpeningKind
  }
  override getPropertyUI(): string {
    return `S${this.kind.slice(1)}PropertyUI`
  }

  // ── The element.

  /** Nothing when it lacks a key, a wall, a place or a length. */
  read(): Opening | undefined {
    const fields: Partial<Opening> = Object.fromEntries([
      ...NUMBERS.map((name) => [name, this.readNumber(name)]),
      ...FLAGS.map((name) => [name, this.getMetadata(name)]),
    ])
    const { key, parentWallKey, positionPct, length } = fields
    if (key === undefined || parentWallKey === undefined || positionPct === undefined || !length)
      return undefined
    return { ...fields, kind: this.kind, key, parentWallKey, positionPct, length }
  }

  write(plan: Plan, opening: Opening): void {
    this.store(Object.fromEntries([...NUMBERS, ...FLAGS].map((name) => [name, opening[name]])))
    const parts = Object.entries(openingParts(plan, opening)).map(([role, part]) => [
      role,
      part && derive(part),
    ])
    reconcileParts(this.node, Object.fromEntries(parts))
  }

  private get opening(): Opening {
    return this.plan.opening(this.getKey())!
  }
  private change(opening: Opening): void {
    this.building.setPlan(this.plan.withOpening(opening))
  }

  // ── What its page shows.

  getWidth(): number {
    return openingWidth(this.opening)
  }
  setWidth(width: number): boolean {
    if (width > 0) this.change(withWidth(this.plan, this.opening, width))
    return width > 0
  }

  /** Of a pocket door: whether the opening lies towards the start of the wall. */
  getOpeningPosition(): boolean {
    return Boolean(this.opening.wallOpeningAtStart)
  }
  setOpeningPosition(isAtStart: unknown): void {
    if (this.kind === agentName.structureDoorPocket)
      this.change(flippedPocket(this.opening, Boolean(isAtStart)))
  }

  // Of a garage door.
  getHeight(): number {
    return garageHeight(this.opening)
  }
  setHeight(height: number): void {
    if (this.kind === agentName.structureDoorGarage && height > 0)
      this.change(withHeight(this.plan, this.opening, height))
  }
  getShowOverhead(): number {
    return Number(showsOverhead(this.opening))
  }
  setShowOverhead(show: unknown): void {
    if (this.kind === agentName.structureDoorGarage)
      this.change({ ...this.opening, showOverhead: Boolean(show) })
  }

  // ── While it is selected.

  isHit(point: GeomPoint, tolerance: number): boolean {
    return childAgents(this.node).some(
      (part) => part instanceof PolyArc && part.proximityTest(point, tolerance),
    )
  }
  getDimensionFocus() {
    return { focusKey: this.opening.parentWallKey, focusOnly: true }
  }
  override getSelectionMarksShape(): SVGElement {
    return createPath(`M${openingOutline(this.plan, this.opening).join(' L')} Z`)
  }
  protected getAnchors() {
    const [tl, bl, br, tr] = openingBox(this.plan, this.opening).getTransformedVertices(
      this.building.getTransformMatrix(),
    )
    return { tl, bl, br, tr, center: tl.MidPoint(br) }
  }
  /** Those of two leaves may lie on each other. */
  override getDragHandleDefs(): DragHandleDef[] {
    const priority = this.kind === agentName.structureDoorStandard ? 0 : 1
    return this.createHandles(openingHandles(this.plan, this.opening), priority)
  }
  override getDragCloneItem(): string {
    return this.writeCloneItem(
      ADD_OPENING,
      openingCopyOptions(this.opening, this.getStrokeColor()),
      PICTURES[this.kind],
    )
  }

  draggedBy(start: Plan, offset: Offset): WallDrag {
    return { plan: start.withOpening(movedOpening(start, start.opening(this.getKey())!, offset)), guides: [] }
  }
  handleDraggedBy(start: Plan, { handle: { index = 1 }, dx: cx, dy: cy }: HandleDrag): WallDrag {
    const opening = dragOpeningHandle(start, start.opening(this.getKey())!, index - 1, { cx, cy })
    return { plan: start.withOpening(opening), guides: [] }
  }
  nudgedBy(offset: Offset): Plan {
    return this.draggedBy(this.plan, offset).plan
  }
}

/** Dashed lines only illustrate: they have no agent, and a click on them doesn't count. */
function derive({ d, width, color, isUnseen, isDashed }: OpeningPart): DerivedPart {
  const attributes = {
    d,
    stroke: color,
    'stroke-width': width,
    'stroke-opacity': isUnseen ? 0 : undefined,
    'stroke-dasharray': isDashed ? getStrokePattern(strokePattern.dashes, width) : undefined,
  }
  return { tag: 'path', agent: isDashed ? undefined : agentName.polyArc, attributes }
}

for (const kind of openingKinds) registerShape(kind, StructureWallOpening)
