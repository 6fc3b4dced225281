import type { GeoLocation } from '../mapping/UtilityGis'
import type { FieldMeasurements } from '../measuring/record'
import type { NetworkRecord, ReferenceEntry } from '../measuring/triangulation'
import type { Association } from '../symbols/evidence'
import type { DataRow, GivenRow } from '../symbols/rows'
import type { Topic } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import type { Matrix } from '../utility/Matrix'
import { agentOf, hasAgent } from './agents'
import type { WithText } from './mixins/_MixinText'
import type { WithViewVisibility } from './mixins/_MixinViewVisibility'
import type { StoreOptions } from './ShapeBase'
import type { LayerAgent, MenuItem, ShapeAgent, ShapeCommand } from './types'

// What the document and other shapes ask of special shapes. A class `implements` its role; the finder
// answers the agent of an element that plays it, and nothing for any other, a damaged shape included.

export type Finder<Role> = (shape: Element | null | undefined) => (ShapeAgent & Role) | undefined

/** `mark` is an operation that only the classes of the role have. */
export function finder<Role>(mark: keyof Role & string): Finder<Role> {
  return (shape) => {
    if (!hasAgent(shape)) return undefined
    const agent = agentOf<ShapeAgent & Role>(shape)
    return mark in agent ? agent : undefined
  }
}

/** The agents of those among the shapes that play the role. */
export function playing<Role>(find: Finder<Role>, shapes: Iterable<Element>): (ShapeAgent & Role)[] {
  return Array.from(shapes, find).filter((agent) => agent !== undefined)
}

export const asLabelled = finder<WithText>('updateText')

export const asShownByView = finder<WithViewVisibility>('applyVisibilityForView')

/** Follows "Make Text Larger" and "Smaller". */
export interface SizedText {
  adjustTextSize(factor: number): void
}
export const asSizedText = finder<SizedText>('adjustTextSize')

/** What a view says about itself; lengths in inches, y up. */
export interface ViewState {
  key: number
  viewRect: { top: number; left: number; width: number; height: number; right: number; bottom: number }
  name: string
  description: string
  isPrimary: boolean
  isExcluded: boolean
  isActive: boolean
  suppressMap: boolean
}

export type ViewChannel = typeof Topic.viewAdded | typeof Topic.viewDeleted | typeof Topic.viewStateChange

export interface View {
  getKey(): number
  isActive(): boolean
  setActive(isActive: boolean): void
  getViewState(): ViewState
  publishStateChange(channel: ViewChannel): void
  computeDefaultFontSize(): number
  /** Whether it shows anything that can be printed. */
  shapesInRect(): boolean
  /** The whole drawing turns. Its rectangle stays upright, and holds all that it showed. */
  followDrawing(degrees: number, pivot: GeomPoint): void
}
export const asView = finder<View>('getViewState')

/** A layer; nothing for the parts of a shape. */
export const asLayer = finder<LayerAgent>('getLayerName')

/** The layer that knows where on earth the diagram lies. */
export interface MapGround {
  hasMap(): boolean
  /** Nothing while the diagram has no location. */
  getDiagramPoint(latitude: number, longitude: number): GeomPoint | undefined
}
export const asMapGround = finder<MapGround>('getDiagramPoint')

/** A picture may know where on earth it was taken. */
export interface Located {
  getLocation(): GeoLocation | undefined
}
export const asLocated = finder<Located>('getLocation')

/** The core of a shape that can be cropped, or brought to scale. */
export interface Croppable {
  activateCropMode(): void
  activateScaleMode(): void
}
export const asCroppable = finder<Croppable>('activateCropMode')

/** A path as the core of a shape. */
export interface PathWithMenu {
  /** Adds the commands on single segments that a click at the point offers. */
  addCustomSegmentMenus(items: MenuItem[], point: GeomPoint): void
}
export const asPathWithMenu = finder<PathWithMenu>('addCustomSegmentMenus')

/** A group as the core of a shape. */
export interface Divisible {
  /** Copies of the parts as shapes of their own, where they are seen now; `outer` places the shape around it. */
  cloneChildShapes(outer?: Matrix): SVGElement[]
}
export const asDivisible = finder<Divisible>('cloneChildShapes')

export interface Building {
  /** It has more than an outline, which is all that maps give. */
  isBuiltInto(): boolean
  /** What stands in it. */
  getShapesFromLayer(layer: SVGElement): SVGElement[]
  /** Widens the bounds of an output by its dimension lines. */
  getDimensionLines(bounds: GeomRect, unitsPerPixel: number, options: StoreOptions): void
}
export const asStructure = finder<Building>('getShapesFromLayer')

export interface FieldMeasurement {
  /** Adds itself to the record that hosts and the report get. */
  getOutputMetadata(record: FieldMeasurements): void
}
export const asFieldMeasurement = finder<FieldMeasurement>('getOutputMetadata')

export interface MeasuredPoints {
  /** Adds the points that other shapes snap to. */
  getMeasurementPoints(points: GeomPoint[]): void
}
export const asMeasuredPoints = finder<MeasuredPoints>('getMeasurementPoints')

/** Rulers and grid can count from it. */
export interface GridOrigin {
  getAlignToGrid(): boolean
  setAlignToGrid(isAligned: boolean): void
}
export const asGridOrigin = finder<GridOrigin>('setAlignToGrid')

export interface Network {
  getMeasurements(): NetworkRecord
  updateDropTarget(): void
  showMeasurementPtShading(first: ReferenceEntry, second: ReferenceEntry): void
  hideDirectionShadeShape(): void
}
export const asNetwork = finder<Network>('showMeasurementPtShading')

/** What may come from the library in several aspects, and can be taken apart. */
export interface LibrarySymbol {
  /**
   * Shows the drawing of the symbol document instead, by commands that join the list. Answers the new
   * shape when it had to be replaced.
   */
  ringNext(symbolText: string, commands: ShapeCommand[]): SVGElement | undefined
  showOutlineOnly(): void
  /** Its pieces as shapes of their own, not in the document yet. */
  unGroup(): SVGElement[]
}
export const asLibrarySymbol = finder<LibrarySymbol>('ringNext')

/** As a part of a multi-part symbol it isn't scaled: its axis becomes longer. */
export interface LinearPart {
  /** Moves the end of the axis, and lays the figures anew. */
  stretchTo(end: GeomPoint): void
}
export const asLinearPart = finder<LinearPart>('stretchTo')

export interface SymbolWithData {
  /** A copy; a vehicle without rows answers the usual ones, empty. */
  getData(): DataRow[]
  setData(rows: readonly GivenRow[]): void
  getVIN(): string | undefined
  setShowVehicleData(isShown: boolean): void
  /** Paints it as its rows say; with a list, by a command that joins it. */
  setColorFromData(commands?: ShapeCommand[]): void
  /** Where it stands, wherever its label and its table are. */
  getBodyCenter(): GeomPoint
}
export const asSymbolWithData = finder<SymbolWithData>('getData')

/** Items of the host's evidence can be tied to it. */
export interface EvidenceHolder {
  /** Whether anything changed. */
  refreshEvidence(): boolean
  getEvidenceItemAssocArray(): Association[]
  removeEvidenceItemAssocArray(): void
  hideEvidenceText(): void
  showEvidenceText(): void
}
export const asEvidenceHolder = finder<EvidenceHolder>('refreshEvidence')

/** The icon of a file that the host keeps with the case. */
export interface Attachment {
  getAttachmentId(): string | undefined
  setAttachmentId(id: string): void
  /** Whether the host has said which files there are, and this isn't among them. */
  isWithdrawn(): boolean
  getTextContent(): string
  setTextContent(text: string): void
  getWidth(): number
  getHeight(): number
  setWidth(width: number): void
  setHeight(height: number): void
}
export const asAttachment = finder<Attachment>('getAttachmentId')

/** May know its place on earth, and then move there. */
export interface AlignedToMap {
  alignToMap(): void
}
export const asAlignedToMap = finder<AlignedToMap>('alignToMap')
