import { nls } from '../../nls'
import { type DataRow, isVIN, MAX_VALUE_LENGTH, rowLabel } from '../../symbols/rows'
import { GridSelector } from './GridSelector'

type Row = DataRow & { id: number }

/** The rows of a symbol, but for its VIN, which has a box of its own. */
export class VehicleDataGrid extends GridSelector<Row[], Row> {
  constructor() {
    super()
    const { core } = nls
    const editor = { kind: 'text', maxLength: MAX_VALUE_LENGTH, selectOnEntry: true } as const
    this.addGrid({
      className: 'kavriVehicleDataGrid',
      columns: [
        { field: 'name', label: core.name, width: 18, value: rowLabel },
        { field: 'value', label: core.value, width: 72, editor },
        { field: 'show', label: core.showColumn, width: 14, editor: { kind: 'check' } },
      ],
      onChange: ({ id }, field, value) => {
        this.value = (this.value ?? []).map((row) => (row.id === id ? { ...row, [field]: value } : row))
      },
    })
  }

  protected show(rows: Row[] | null): void {
    this.grid.rows = (rows ?? []).filter((row) => !isVIN(row))
  }
}
