/*
 * Times work on an X-Y measurement of 2000 points: opening its grid, typing in it, zooming, and
 * importing a CSV file. The measurement is added first and stays selected, since the grid shows
 * the properties of the selection. The import comes last because it exchanges the points that the
 * other figures are about.
 */
import { kavri } from '../../../kavri/kavri'
import { columnRole } from '../../../kavri/measuring/csv'
import { xyMeasurementMarkup } from '../../../kavri/measuring/libraryShapes'
import { agentOf } from '../../../kavri/shape/agents'
import { XYMeasurement } from '../../../kavri/shape/measurement/xy'
import { id, layerName, Namespace, Topic } from '../../../kavri/tenum'
import { publish } from '../../../kavri/topic'
import { parseSvg } from '../../../kavri/utility/parseSvg'
import { editor } from '../../plainEditor'
import { type Figures, frameTimes, median, painted, type Scenes, settle, time, turnWheel } from '../stopwatch'

const POINTS = 2000
const IMPORTED = 500

/** A selected X-Y measurement whose points fill the view. */
function addMeasurement(): XYMeasurement {
  const { diagramManager, transactor } = kavri
  editor.eraseDiagram()
  diagramManager.setActiveLayer(layerName.measurement)
  const view = diagramManager.getVisibleCanvasRect()
  const shape = parseSvg(`<svg xmlns="${Namespace.svg}">${xyMeasurementMarkup()}</svg>`)!
    .firstElementChild as SVGElement
  // The points stand in 50 columns and 40 rows, which suits a count of 2000. Point 52 has i = 51,
  // so it is in column 1 of row 1, at 1/50 of the width and 1/40 of the height.
  const markers = Array.from({ length: POINTS }, (_, i) => ({
    markerId: String(i + 1),
    description: `Glass fragment ${i + 1}`,
    x: ((i % 50) / 50) * view.Width(),
    y: (Math.floor(i / 50) / 40) * view.Height(),
  }))
  agentOf(shape, XYMeasurement).setMarkers({ markers })
  transactor.shapeAddOrdered(shape, view.left + 40, view.bottom + 40)
  diagramManager.shapeSelectById(shape.id)
  return agentOf(shape)
}

const find = <Type extends HTMLElement>(selector: string) => document.querySelector<Type>(selector)!
/**
 * The cell is looked up at each call, so an input that the grid has replaced is not used again.
 */
const cell = (row: number) => find<HTMLInputElement>(`[aria-rowindex="${row}"] .field-x input`)

function enter(control: HTMLInputElement | HTMLSelectElement, value: string): void {
  control.value = value
  // A value set by a script fires no event of its own. The event bubbles to reach listeners
  // further up.
  control.dispatchEvent(new Event('input', { bubbles: true }))
}

async function openGrid(): Promise<void> {
  publish(Topic.cmdEditProperties)
  await painted()
}

async function closeGrid(): Promise<void> {
  publish(Topic.closePropertyUI)
  await settle()
}

/** From the choice of the file to the drawn points, without the user's clicks. */
async function importFile(seed: number): Promise<void> {
  // With seed 2, i = 26 gives "27,6,4,Point". The seed shifts x, so each run brings in other
  // points than the one before.
  const rows = Array.from(
    { length: IMPORTED },
    (_, i) => `${i + 1},${(i % 25) * 4 + seed},${Math.floor(i / 25) * 4},Point`,
  )
  // A script can't build a FileList itself, but a DataTransfer has one to give to the input.
  const files = new DataTransfer()
  files.items.add(new File([rows.join('\n')], 'points.csv'))
  const chooser = find<HTMLInputElement>('body > input[type=file]')
  chooser.files = files.files
  chooser.dispatchEvent(new Event('change'))
  // The dialog may not be in the document yet, hence the question mark in spite of the type of
  // find.
  while (!find(`#${id.csvImportDialog}`)?.checkVisibility()) await painted()
  // The ids of the selects count from 1, so index 0 is the first column. The fourth column is left
  // as the dialog has it.
  for (const [index, role] of [columnRole.id, columnRole.x, columnRole.y].entries())
    enter(find<HTMLSelectElement>(`#${id.csvImportSelectBase}${index + 1}`), role)
  find(`#${id.csvImportDialog} .kvr-ui-primary`).click()
  await painted()
}

/** The median of five runs, each after what has to come first. */
async function timeAfter(
  prepare: () => Promise<void>,
  run: (count: number) => Promise<void>,
): Promise<number> {
  const times: number[] = []
  for (let count = 0; count < 5; count++) {
    await prepare()
    // The clock starts after the preparation, so only the run counts.
    const start = performance.now()
    await run(count)
    times.push(performance.now() - start)
  }
  return median(times)
}

async function measure(): Promise<Figures> {
  await settle()
  const shape = addMeasurement()
  const figures: Figures = { 'open the grid': await timeAfter(closeGrid, openGrid) }
  await settle()
  cell(1).focus()
  figures.keystroke = (await frameTimes((frame) => enter(cell(1), String(frame)))).median
  let count = 0
  const typeIntoFirst = () => {
    cell(1).focus()
    // Each call types another number, so that leaving the row has a change to write.
    enter(cell(1), String(++count))
  }
  const leaveRow = () => {
    cell(2).focus()
    return painted()
  }
  figures['write a cell'] = await time(leaveRow, typeIntoFirst)
  await closeGrid()
  const zoomStep = () => {
    // Odd counts zoom by 10 and even ones by -10, so the steps don't add up. The count goes on
    // from the typing.
    publish(Topic.zoom, ++count % 2 ? 10 : -10)
    return painted()
  }
  figures['zoom step'] = await time(zoomStep)
  const wheel = await frameTimes(turnWheel)
  figures['zoom by the wheel'] = wheel.median
  await settle()
  await openGrid()
  figures[`import ${IMPORTED} rows`] = await timeAfter(async () => void (await settle()), importFile)
  // Five imports still have to leave 500 points: each replaces what was there.
  if (shape.getMarkers().markers.length !== IMPORTED) throw new Error('The points were not imported')
  await closeGrid()
  return figures
}

export default { [`${POINTS} measured points`]: measure } satisfies Scenes
