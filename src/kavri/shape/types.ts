import type { DrawResult, FlipType, LayerName, TransformType } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import type { _ShapeBase } from './ShapeBase'

/** What everybody may ask of a shape, whatever its class. */
export type ShapeAgent = _ShapeBase

/** What shapes ask of the layer that they are in. */
export interface LayerAgent {
  getLayerName(): LayerName
  connect(): void
  disconnect(): void
  getAlignToRotation(
    pt: GeomPoint,
    symbolAlign: string | undefined,
    rotateExtra: number,
  ): Alignment | undefined
}

/** How a symbol is laid onto what it aligns to. */
export interface Alignment {
  /** Degrees. */
  rotation: number
  axis?: unknown
}

/** A pointer event, with its position in diagram inches. */
export type DrawEvent = Partial<PointerEvent> & {
  kavriUserPt: GeomPoint
  /** The press before was there, too. The corner that it set may have snapped away. */
  isRepeated?: boolean
}

export interface DragOptions {
  /** The last step of the drag. */
  bFinal?: boolean
  /** The user asks for the exact position, without snapping. */
  suppressHandleSnap?: boolean
}

/** How a shape is moved: by itself, or with all else that is selected. */
export interface MoveScope {
  isAlone: boolean
}

/** What is under the pointer. */
export interface ClickTarget {
  targetType: 'pan' | 'shape' | 'handle'
  idShape: string | null
  idHandle: string | null
  indexHandle: number | null
  ptClick: GeomPoint
  /** In a multi-part symbol: the key of the part or projection there. */
  eventTargetComponentKey?: number
}

/** What a shape keeps outside its element and wants back after an undo; only it knows the content. */
export type ShapeState = object

/** The corners and edge middles of a shape, and its centre. */
export type PlacementPoints = Record<
  'tl' | 'bl' | 'br' | 'tr' | 'ml' | 'mb' | 'mr' | 'mt' | 'center',
  GeomPoint
>

/** Where the floating button of a shape can stand. */
export type ActionButtonDefs = Partial<Omit<PlacementPoints, 'center'>>

/** Where a dialog may stand, in client pixels. */
export interface ClientArea {
  l: number
  t: number
  w: number
  h: number
}

/** Typed values of a shape that a size page can show and change, by name. */
export type Dimensions = Record<string, [read: () => number, write: (value: number) => void]>

/** An undoable command, as the history keeps it. */
export interface ShapeCommand {
  undo(): void
  idShape?: string
  svgShape?: SVGElement | null
}

/** The edit that a command on the shape has joined. */
export interface ShapeTransaction {
  readonly transactionType: number
  readonly commands: readonly ShapeCommand[]
  /** Set when the streets have to be joined anew. */
  streetRecompute: boolean
  /** Names a layer whose streets are joined; without any it is the active one. */
  addRecomputeLayer(name: string): void
}

export type MenuItem = { separator: true } | MenuEntry

/** A menu entry runs a command, or `run`, or opens its submenu. */
export interface MenuEntry {
  id: string
  label: string
  iconClass?: string
  /** Only for entries that can be checked. */
  checked?: boolean
  /** The operation of the clipboard that must answer true, or else the entry is disabled. */
  enabledBy?: 'canCutCopy' | 'canPaste'
  command?: string
  /** Goes to the command. */
  value?: unknown
  run?: () => void
  submenu?: { id: string; items: MenuItem[] }
}

export type { DrawResult, FlipType, TransformType }
