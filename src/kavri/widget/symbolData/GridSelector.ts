import { ValueWidget } from '../../ui'
import { Grid, type GridOptions, type GridRow } from '../grid'

/** A control whose value is shown and changed in a grid. */
export abstract class GridSelector<Value, Row extends GridRow> extends ValueWidget<Value> {
  readonly control = this.domNode
  protected grid!: Grid<Row>

  /** Subclasses call this from their constructor. */
  protected addGrid(options: GridOptions<Row>): void {
    this.grid = this.own(new Grid<Row>({ resizable: true, ...options })).placeAt(this)
  }

  override focus(): void {
    this.grid.focus()
  }

  override get isTyping(): boolean {
    return this.grid.isTyping
  }

  override takeTyped(): void {
    this.grid.finishTyping()
  }
}
