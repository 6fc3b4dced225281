import { html, render } from 'lit-html'
import { compassAround, SIDE_TEXTS, type StationMarker, sideOf, type XYMarker } from '../../measuring/markers'
import type { Cells } from '../../measuring/Sheet'
import { stationRules, triangulationRules, xyRules } from '../../measuring/sheetRules'
import { SHADED, type TriangulatedPoint, UNSHADED } from '../../measuring/triangulation'
import { findText, format, nls } from '../../nls'
import type { TriangulationNetwork } from '../../shape/measurement/network'
import type { StationLine } from '../../shape/measurement/stationLine'
import type { XYMeasurement } from '../../shape/measurement/xy'
import { id, Topic } from '../../tenum'
import { publish } from '../../topic'
import type { SelectOption } from '../../ui'
import {
  lengthText,
  MeasurementSheet,
  plainText,
  type SheetColumn,
  type SheetContent,
  selectedText,
} from './MeasurementSheet'

const xyTexts = nls.nlsXYMeasurementMarkerGrid

export class XYMeasurementMarkerGrid extends MeasurementSheet<XYMeasurement, XYMarker> {
  protected readonly attributeName = 'Markers'
  protected readonly checksWhileTyping = true

  constructor() {
    super({ id: id.xyMeasurementMarkerGrid })
    this.messageArea.id = 'kvr-xyMeas-messageArea'
    this.messageArea.classList.add('kavriXYMeasurementMarkerGridMessageArea')
  }

  get measurement(): XYMeasurement | undefined {
    return this.shape
  }

  protected getContent(shape: XYMeasurement): SheetContent<XYMarker> {
    const record = shape.getMarkers()
    return { record, entries: record.markers, rules: xyRules(shape.getFrame()) }
  }
  protected toValue(markers: XYMarker[]) {
    return { markers }
  }
  protected getColumns(): SheetColumn[] {
    return [
      { field: 'visibleId', label: xyTexts.markerId, width: 7, editor: selectedText },
      { field: 'description', label: xyTexts.description, width: 28, editor: plainText },
      { field: 'x', label: xyTexts.x, width: 15, editor: lengthText },
      { field: 'y', label: xyTexts.y, width: 15, editor: lengthText },
    ]
  }
  protected getHint(field: string): string {
    const hints: Cells = {
      visibleId: xyTexts.markerIdMessage,
      description: xyTexts.descriptionMessage,
      x: xyTexts.xDistanceMessage,
      y: xyTexts.yDistanceMessage,
    }
    return hints[field]
  }
}

const stationTexts = nls.nlsStationLineMarkerGrid

export class StationLineMarkerGrid extends MeasurementSheet<StationLine, StationMarker> {
  protected readonly attributeName = 'Markers'
  protected readonly checksWhileTyping = true

  constructor() {
    super()
    this.messageArea.id = 'kvr-stnLn-messageArea'
  }

  protected getContent(shape: StationLine): SheetContent<StationMarker> {
    const record = shape.getMarkers()
    return { record, entries: record.markers, rules: stationRules(shape.getFrame(), record.stationLength) }
  }
  protected toValue(markers: StationMarker[]) {
    return { markers }
  }
  protected getColumns(shape: StationLine): SheetColumn[] {
    const head = shape.getDirection()
    // Right comes before left, and up before down.
    const signs = 'EN'.includes(sideOf(head, 1)) ? [1, -1] : [-1, 1]
    const options = signs.map((sign) => ({ value: String(sign), label: SIDE_TEXTS[sideOf(head, sign)] }))
    return [
      { field: 'visibleId', label: stationTexts.markerId, width: 7, editor: selectedText },
      { field: 'description', label: stationTexts.description, width: 28, editor: selectedText },
      { field: 'station', label: stationTexts.station, width: 21.5, editor: lengthText },
      { field: 'distance', label: stationTexts.distance, width: 21.5, editor: lengthText },
      { field: 'direction', label: stationTexts.direction, width: 22, editor: { kind: 'select', options } },
    ]
  }
  protected getHint(field: string, _cells: Cells, shape: StationLine): string {
    const [head] = compassAround(shape.getDirection())
    const hints: Cells = {
      visibleId: stationTexts.markerIdMessage,
      description: stationTexts.descriptionMessage,
      station: shape.getStationLength() ? stationTexts.stationMessage : stationTexts.stationMessage2,
      distance: stationTexts.distanceMessage,
      direction: 'NS'.includes(head) ? stationTexts.directionMessage : stationTexts.directionMessage2,
    }
    return hints[field]
  }
}

const networkTexts = nls.nlsTriangulationNetworkMeasurementsGrid

export class TriangulationNetworkMeasurementsGrid extends MeasurementSheet<
  TriangulationNetwork,
  TriangulatedPoint
> {
  protected readonly attributeName = 'Measurements'
  protected readonly checksWhileTyping = false
  private readonly errorArea = document.createElement('div')

  constructor() {
    super()
    const { notEnoughRefPts, notEnoughRefPtsTxt } = networkTexts
    this.errorArea.className = 'kvr-sheet-notice'
    render(html`<h3>${notEnoughRefPts}</h3><p>${notEnoughRefPtsTxt}</p>`, this.errorArea)
    this.grid.domNode.after(this.errorArea)
    this.own({ remove: () => publish(Topic.deleteTriangMeasShading) })
  }

  protected getContent(shape: TriangulationNetwork): SheetContent<TriangulatedPoint> {
    const record = shape.getMeasurements()
    const isUsable = record.referencePts.length > 1
    this.grid.visible = this.errorArea.hidden = isUsable
    this.messageArea.hidden = !isUsable
    return { record, entries: record.measurementPts, rules: triangulationRules(record.referencePts) }
  }
  protected toValue(points: TriangulatedPoint[]) {
    return points
  }
  protected getColumns(shape: TriangulationNetwork): SheetColumn[] {
    const labels = shape
      .getMeasurements()
      .referencePts.map(({ refPtLabel }) => ({ value: refPtLabel, label: refPtLabel }))
    const sides = [
      { value: UNSHADED, label: networkTexts.unshaded },
      { value: SHADED, label: networkTexts.shaded },
    ]
    const choice = (options: SelectOption[]) =>
      ({ editor: { kind: 'select', options }, editable: ({ visibleId }: Cells) => visibleId !== '' }) as const
    return [
      { field: 'visibleId', label: networkTexts.id, width: 7, editor: selectedText },
      { field: 'description', label: networkTexts.description, width: 21, editor: selectedText },
      { field: 'pt1', label: networkTexts.pt1, width: 10, ...choice(labels) },
      { field: 'distance1', label: networkTexts.distance1, width: 15, editor: lengthText },
      { field: 'pt2', label: networkTexts.pt2, width: 10, ...choice(labels) },
      { field: 'distance2', label: networkTexts.distance2, width: 15, editor: lengthText },
      { field: 'direction', label: networkTexts.direction, width: 22, ...choice(sides) },
    ]
  }
  protected getHint(field: string, { pt1, pt2 }: Cells): string {
    const hint = (findText(networkTexts, `${field}Hint`) ?? '').replaceAll('&apos;', "'")
    return format(hint, { refPt: field === 'distance1' ? pt1 : pt2, refPt1: pt1, refPt2: pt2 })
  }

  /** The drawing shows which side of the row's pair is the shaded one. */
  protected override onRow({ pt1, pt2 }: Cells): void {
    const references = this.shape?.getMeasurements().referencePts ?? []
    const [first, second] = [pt1, pt2].map((label) =>
      references.find(({ refPtLabel }) => refPtLabel === label),
    )
    if (first && second && first !== second) publish(Topic.showTriangMeasShading, first, second)
    else publish(Topic.deleteTriangMeasShading)
  }
}
