/*
 * Keeps a symbol's data rows in its metadata and shows them in a table beside it and, if switched
 * on, as its label. Changes to the rows go through setData, which ends in refreshTextPlacement;
 * that brings the label up to date first and the table last. Two flags in the metadata decide what
 * is shown, and the table is made, refilled or removed to match them. The text setters are
 * overridden so that the table follows when the label changes.
 */
import {
  type DataRow,
  dataText,
  defaultRows,
  type GivenRow,
  isVIN,
  readRows,
  tableRows,
} from '../../../symbols/rows'
import { kvrMeta, role, vehicleTypes } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { findVehicleColor } from '../../../utility/vehicleData'
import { agentOf } from '../../agents'
import { changeShape } from '../../changeShape'
import { kavri } from '../../engine'
import { mixin } from '../../mixin'
import type { WithCore } from '../../mixins/_MixinCore'
import type { WithText } from '../../mixins/_MixinText'
import type { SymbolWithData } from '../../roles'
import type { _ShapeBase } from '../../ShapeBase'
import type { ShapeCommand } from '../../types'
import { GridCallout } from '../gridCallout'
import { createGridCallout } from '../gridCallout/create'
import { Body } from '../group/body'
import { isUnit } from '../source'

/** Rows that say what the symbol stands for. The shown ones make a table beside it and, on request, its label. */
export interface WithSymbolData extends SymbolWithData {
  readonly dataCallout: GridCallout | undefined
  /** Where the line to the table begins. */
  getLeaderStart(): GeomPoint
  /** Corners of all that a new table must not cover. */
  getOutlinesBelowTable(): GeomPoint[][]
  setVIN(text: string): void
  getShowVIN(): boolean
  setShowVIN(isShown: boolean): void
  getShowVehicleData(): boolean
  getShowVehicleDataText(): boolean
  setShowVehicleDataText(isShown: boolean): void
  getVehicleDataTextSize(): number | undefined
  setVehicleDataTextSize(size: number): void
}

export const _MixinSymbolData = mixin<WithSymbolData, _ShapeBase & WithCore & WithText>([], (Base) => {
  abstract class SymbolData extends Base implements WithSymbolData {
    private getStoredRows() {
      return readRows(this.getMetadataRef(kvrMeta.data))
    }
    getData() {
      const rows = this.getStoredRows()
      // The default rows of a unit are only handed out here, not stored. Code that must know
      // whether the user gave any rows asks getStoredRows instead.
      return rows.length || !isUnit(this) ? rows : defaultRows()
    }
    /** The first rows that a vehicle gets show its table and paint it. */
    setData(list: readonly GivenRow[]) {
      const rows = readRows(list)
      // This has to be read before the new rows are stored. Rows that follow an emptied list count
      // as first again.
      const isFirst = rows.length > 0 && this.getStoredRows().length === 0
      this.setMetadata(kvrMeta.data, rows)
      if (isFirst && this.getMetadata(kvrMeta.source) !== vehicleTypes.other) {
        this.setMetadata(kvrMeta.showData, true)
        this.setColorFromData()
      }
      this.refreshTextPlacement()
    }
    setColorFromData(commands?: ShapeCommand[]) {
      const color = findVehicleColor(this.getStoredRows())
      if (!color) return
      // Given a list, the change of color is added to it as commands for the caller; without one
      // it is made directly.
      if (commands) commands.push(...changeShape(this, (shape) => shape.setFillColor(color)))
      else this.setFillColor(color)
    }
    getBodyCenter() {
      return this.coreAgent.getCenter()
    }

    getVIN() {
      return this.getData().find(isVIN)?.value
    }
    setVIN(value: string) {
      // A VIN row with an empty value still counts as present. The new row starts hidden, and for
      // a unit without stored rows the default rows are stored along with it.
      if (this.getVIN() !== undefined) this.changeVIN({ value })
      else this.setData([...this.getData(), { name: 'VIN', value, show: false }])
    }
    getShowVIN() {
      return this.getData().find(isVIN)?.show ?? false
    }
    setShowVIN(show: boolean) {
      if (this.getVIN() !== undefined) this.changeVIN({ show })
    }
    private changeVIN(change: Partial<DataRow>) {
      const rows = this.getData()
      // Both callers make sure that there is a VIN row. Only the given field changes: a new value
      // leaves the row shown or hidden as it was.
      Object.assign(rows.find(isVIN)!, change)
      this.setData(rows)
    }

    // ── The table. Hidden, it forgets its place and size.

    get dataCallout() {
      const callout = this.getComponentAgent(role.dataCallout)
      return callout instanceof GridCallout ? callout : undefined
    }
    getShowVehicleData() {
      return this.getMetadata(kvrMeta.showData) === true
    }
    setShowVehicleData(isShown: boolean) {
      this.setMetadata(kvrMeta.showData, isShown)
      this.refreshDataCallout()
    }
    getVehicleDataTextSize() {
      return this.dataCallout?.getTextSize()
    }
    setVehicleDataTextSize(size: number) {
      this.dataCallout?.setTextSize(size)
      this.refreshDataCallout()
    }
    getLeaderStart() {
      return agentOf(this.core, Body).getMiddle()
    }
    getOutlinesBelowTable() {
      return [agentOf(this.core, Body).getCorners()]
    }
    private refreshDataCallout() {
      const rows = this.getShowVehicleData() ? tableRows(this.getData()) : []
      // A component in this role that isn't a GridCallout goes too, so that a new one can take its
      // place.
      if (!rows.length || !this.dataCallout) this.getComponent(role.dataCallout)?.remove()
      if (!rows.length) return
      const body = agentOf(this.core, Body)
      const center = this.getLeaderStart()
      if (!this.dataCallout) {
        // The second point lies one body height further up: with the center at (100, 50) and a
        // height of 70 it is (100, 120).
        const callout = createGridCallout(center, { x: center.x, y: center.y + body.getHeight() })
        this.getComponent(role.content)?.after(callout)
      }
      // The getter is asked again because the callout may have just been inserted. Outlines and
      // distance are passed as a function, so they are worked out only if show calls it.
      this.dataCallout?.show(rows, center, () => ({
        outlines: this.getOutlinesBelowTable(),
        distance: body.getHeight(),
      }))
    }

    // ── The rows as the label. That of the user waits behind them.

    getShowVehicleDataText() {
      return this.getMetadata(kvrMeta.showDataText) === true
    }
    setShowVehicleDataText(isShown: boolean) {
      // Without this, switching on twice would save the text of the rows as the user's label and
      // lose the real one.
      if (isShown === this.getShowVehicleDataText()) return
      // Read before the flag changes and the saved label is overwritten: going on, it is the
      // user's text to keep; going off, the text to bring back.
      const label = isShown ? this.getTextContent() : this.getMetadata<string>(kvrMeta.labelBehindData)
      this.setMetadata(kvrMeta.showDataText, isShown)
      this.setMetadata(kvrMeta.labelBehindData, (isShown && label) || undefined)
      if (isShown) this.refreshTextPlacement()
      else this.setTextContent(label ?? '')
    }
    /** A label of the user takes its place. */
    override updateText(text: string, point?: { x: number; y: number }) {
      if (!this.getShowVehicleDataText()) return super.updateText(text, point)
      // The rows are switched off first, so that super works on the user's own label. If super
      // then has nothing to change, the switch is undone and no command is returned; otherwise it
      // leads the list, ahead of the commands that build on it.
      const ending = new kavri.command.ShapeChangeAttribute({
        idShape: this.getId(),
        attributeName: 'ShowVehicleDataText',
        value: false,
      })
      ending.execute()
      const commands = super.updateText(text, point)
      if (commands.length) return [ending, ...commands]
      ending.undo()
      return []
    }

    override refreshTextPlacement(textRole?: string) {
      const rows = this.getShowVehicleDataText() ? this.getData() : []
      // Super's setter is used because the one below would refresh the table an extra time.
      // Without rows the label stays as it is.
      if (rows.length && dataText(rows) !== this.getTextContent()) super.setTextContent(dataText(rows))
      super.refreshTextPlacement(textRole)
      this.refreshDataCallout()
    }
    override setTextContent(text: string) {
      super.setTextContent(text)
      this.refreshDataCallout()
    }
    override setTextSize(size: number, textRole?: string) {
      super.setTextSize(size, textRole)
      this.refreshDataCallout()
    }
    override adjustTextSize(factor: number, textRole?: string) {
      // The table is scaled before the label, and the refresh at the end then places both at their
      // new sizes.
      this.dataCallout?.adjustTextSize(factor)
      super.adjustTextSize(factor, textRole)
      this.refreshTextPlacement()
    }
  }
  return SymbolData
})
