export type { CellEditor, CellValue, GridColumn, GridRow, RowId } from './columns'
export { Grid, type GridOptions } from './Grid'
