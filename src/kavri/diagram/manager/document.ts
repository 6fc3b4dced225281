import {
  type DiagramDirtyState,
  diagramDirtyState,
  diagramLayerNames,
  id,
  kvrAttr,
  type LayerName,
  Topic,
} from '../../tenum'
import { publish } from '../../topic'
import { deserializeMetadata, type MetadataValue, serializeMetadata } from '../../utility/UtilitySerialize'
import { type LayerAgent, layerAgentOf } from '../agents'
import { type DiagramHost, plainHost } from '../host'
import { DOCUMENT_VERSION } from '../storedDiagram'

export interface DiagramOptions {
  svgroot: SVGSVGElement
  viewport: SVGGElement
  host?: Partial<DiagramHost>
}

/** The canvas, its layers and ids, the root metadata and whether there is something to store. */
export abstract class DiagramDocument {
  readonly documentVersion = DOCUMENT_VERSION
  readonly svgroot: SVGSVGElement
  readonly viewport: SVGGElement
  readonly host: DiagramHost
  dirtyState?: DiagramDirtyState
  /** Grows with every change of the document. */
  revision = 0
  /** Whether an undo of all edits would still leave the document different from what was stored. */
  protected hasUnrecordedChange = false
  protected _activeLayerName: LayerName | null = null

  constructor({ svgroot, viewport, host }: DiagramOptions) {
    this.svgroot = svgroot
    this.viewport = viewport
    // Otherwise the page measures texts in whole pixels: their places and the bounds would vary with the zoom.
    svgroot.style.textRendering = 'geometricPrecision'
    this.host = { ...plainHost, ...host }
  }

  /** The element with that id anywhere on the canvas. */
  findById(elementId: string | null | undefined): SVGElement | null {
    return elementId ? (this.svgroot.getElementById(elementId) as SVGElement | null) : null
  }

  getLayer(name: string): SVGGElement | null {
    return this.findById(id.layerRoot + name) as SVGGElement | null
  }

  protected getLayerAgents(names: readonly string[]): LayerAgent[] {
    return names.flatMap((name) => {
      const layer = this.getLayer(name)
      return layer ? layerAgentOf(layer) : []
    })
  }

  getActiveLayerName(): LayerName | null {
    return this._activeLayerName
  }

  getActiveLayer(): SVGGElement | null {
    return this._activeLayerName && this.getLayer(this._activeLayerName)
  }

  /** The stored layers that exist, from bottom to top. */
  getStoredLayers(): SVGGElement[] {
    return diagramLayerNames.map((name) => this.getLayer(name)).filter((layer) => layer !== null)
  }

  private get nextShapeNumber(): number {
    return Number.parseInt(this.svgroot.getAttribute(kvrAttr.idShapeNext) ?? '', 10) || 1
  }

  /** No shape has a higher one. */
  getLastShapeId(): string {
    return id.shapeRoot + (this.nextShapeNumber - 1)
  }

  getNextShapeId(): string {
    const next = this.nextShapeNumber
    this.svgroot.setAttribute(kvrAttr.idShapeNext, String(next + 1))
    return id.shapeRoot + next
  }

  /** Keeps the counter above the number of an id that came from elsewhere. */
  ensureIdShapeNext(shapeId: string): void {
    if (!shapeId.startsWith(id.shapeRoot)) return
    const taken = Number.parseInt(shapeId.slice(id.shapeRoot.length), 10)
    if (this.nextShapeNumber <= taken) this.svgroot.setAttribute(kvrAttr.idShapeNext, String(taken + 1))
  }

  getDirtyState(): DiagramDirtyState | undefined {
    return this.dirtyState
  }

  isDiagramDirty(): boolean {
    return this.dirtyState !== diagramDirtyState.clean
  }

  /**
   * Tells of a change that no undo step records. One on behalf of the host outranks one of the user
   * until the diagram is clean again.
   */
  setDirtyState(state: DiagramDirtyState): void {
    this.hasUnrecordedChange = state !== diagramDirtyState.clean
    this.revision++
    this.enterDirtyState(state)
  }

  /** Tells of a recorded edit, or of its redo. */
  noteEdit(): void {
    this.revision++
    this.enterDirtyState(diagramDirtyState.dirty)
  }

  /** Tells that an edit was undone before which the diagram was as stored, or not. */
  noteUndo(wasDirty: boolean): void {
    this.revision++
    if (wasDirty || this.hasUnrecordedChange) this.enterDirtyState(diagramDirtyState.dirty)
    else this.enterDirtyState(diagramDirtyState.clean)
  }

  private enterDirtyState(state: DiagramDirtyState): void {
    const isOutranked = this.dirtyState === diagramDirtyState.dirtyAPI && state === diagramDirtyState.dirty
    if (state === this.dirtyState || isOutranked) return
    this.dirtyState = state
    publish(Topic.isDirty, this.isDiagramDirty())
  }

  isDiagramEmpty(excludedLayerNames: readonly string[] = []): boolean {
    const names = diagramLayerNames.filter((name) => !excludedLayerNames.includes(name))
    return this.getLayerAgents(names).every((layer) => layer.isEmpty())
  }

  updateEmptyDiagramInfoVisibility(): void {
    publish(Topic.showEmptyDiagramInfo, this.isDiagramEmpty())
  }

  isTemplate(): boolean {
    return this.svgroot.querySelector('metadata > template') !== null
  }

  getDiagramMetadata(key: string, element: Element = this.svgroot): MetadataValue {
    return deserializeMetadata(element)?.[key] ?? null
  }

  setDiagramMetadata(key: string, value?: MetadataValue, element: Element = this.svgroot): void {
    const metadata = deserializeMetadata(element) ?? {}
    if (value === undefined || value === null) delete metadata[key]
    else metadata[key] = value
    serializeMetadata(element, metadata)
  }
}
