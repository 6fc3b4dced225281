/** Measured points that are typed and can't be recorded: they aren't in the diagram, and come and go with its page. */
export interface OpenRows {
  /** Place of their measurement among those of its kind: a new diagram has another order than one that was stored. */
  shape: number
  kind: string
  /** The texts of their cells, from the first column on. */
  rows: { place: string; texts: string[] }[]
}

/** The engine's global. It keeps such rows where they are typed. */
declare const kavri: {
  diagramManager: {
    idsSelectedShapes: string[]
    getLayer(name: string): Element
    shapesSelect(ids: string[]): void
    forceSelectionChange(): void
    host: { executeCommand(name: string): void }
  }
  transactor: { changeLayer(name: string): void }
}

const OPEN_ROW = '[role=row]:has(.kavriMarkerGridInvalidCellValue)'
/** Milliseconds in which the page of the measurement opens. */
const PATIENCE = 5000

const findMeasurements = (kind: string) => [
  ...kavri.diagramManager.getLayer('measurement').querySelectorAll(`:scope > [kvr-agent="${kind}"]`),
]
const findGrid = () => document.getElementsByClassName('kavriMeasurementGrid')[0]
const fieldsOf = (row: Element) => [...row.querySelectorAll('input')]

export function findOpenRows(): OpenRows | undefined {
  const rows = [...(findGrid()?.querySelectorAll(OPEN_ROW) ?? [])].map((row) => ({
    place: row.ariaRowIndex!,
    texts: fieldsOf(row).map(({ value }) => value),
  }))
  const [selected] = kavri.diagramManager.idsSelectedShapes
  const kind = document.getElementById(selected ?? '')?.getAttribute('kvr-agent')
  if (rows.length === 0 || !kind) return undefined
  return { shape: findMeasurements(kind).findIndex(({ id }) => id === selected), kind, rows }
}

/** Types them as their user has done. */
export async function typeOpenRows({ shape, kind, rows }: OpenRows): Promise<void> {
  const measurement = findMeasurements(kind)[shape]
  if (!measurement) return
  kavri.transactor.changeLayer('measurement')
  kavri.diagramManager.shapesSelect([measurement.id])
  kavri.diagramManager.forceSelectionChange()
  kavri.diagramManager.host.executeCommand('editProperties')
  const end = performance.now() + PATIENCE
  while (!findGrid()?.querySelector('input')?.checkVisibility()) {
    if (performance.now() > end) throw new Error('The page of the measurement does not open.')
    await new Promise(requestAnimationFrame)
  }
  for (const { place, texts } of rows) {
    for (const [index, text] of texts.entries()) {
      const row = findGrid()?.querySelector(`[role=row][aria-rowindex="${place}"]`)
      const field = row && fieldsOf(row)[index]
      if (!field) continue
      field.focus()
      if (field.value === text) continue
      field.value = text
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }
  }
}
