/*
 * Builds one large building and times what a user does with it: selecting, undoing, dragging a
 * wall, holding a door over it, drawing beside it and dragging the whole. The steps share one
 * diagram and need their order. Selecting leaves the building selected for the nudge that is
 * undone, the door and the new drawing are cancelled instead of dropped, and the drag of the whole
 * comes last because the other points are reckoned from where the building was put.
 */
import { EditorState } from '../../../kavri/EditorState'
import { kavri } from '../../../kavri/kavri'
import { startItemDrag } from '../../../kavri/observer/libraryItem'
import { agentOf } from '../../../kavri/shape/agents'
import { Structure } from '../../../kavri/shape/structure/building'
import { addBuilding, openingItem } from '../../../kavri/shape/structure/samples.testing'
import { layerName, Topic } from '../../../kavri/tenum'
import { publish } from '../../../kavri/topic'
import { dragManager } from '../../../kavri/ui'
import { GeomLine } from '../../../kavri/utility/GeomLine'
import { openingKinds } from '../../../kavri/walls/openings'
import { Plan } from '../../../kavri/walls/Plan'
import { editor } from '../../plainEditor'
import { dragFrames, frameTimes, pointer, type Scenes, settle, time } from '../stopwatch'

/** Inches. */
const [ROOM, FLOOR] = [150, 200]
const [COLUMNS, ROWS] = [14, 7]

/** Rows of rooms of different widths between long walls: 100 walls, 40 of them with an opening. */
function addHotel(): Structure {
  const [width, height] = [COLUMNS * ROOM, ROWS * FLOOR]
  const hotel = addBuilding(`0,0 ${width},0 ${width},${height} 0,${height} 0,0`)
  const lines: GeomLine[] = []
  for (let row = 0; row < ROWS; row++) {
    const y = row * FLOOR
    if (row) lines.push(new GeomLine({ x: 0, y }, { x: width, y }))
    for (let column = 1; column < COLUMNS; column++) {
      // The shift lies between -25 and 24: row 1, column 2 gives 59 % 50 - 25 = -16, so x is 284.
      // It differs from row to row, so short walls of neighboring rows never stand in one line.
      const x = column * ROOM + ((row * 37 + column * 11) % 50) - 25
      lines.push(new GeomLine({ x, y }, { x, y: y + FLOOR }))
    }
  }
  const { walls } = hotel.coreOfWalls.plan
  // Six long walls and 7 * 13 = 91 short ones make 97. The last is left out, and the other 96 get
  // the keys 5 to 100; all but key and axis comes from the first outer wall.
  const partitions = lines.slice(0, 96).map((axis, i) => ({ ...walls[0], key: 5 + i, axis }))
  hotel.placeWalls(new Plan([...walls, ...partitions]))
  partitions.slice(20, 60).forEach(({ axis }, i) => {
    hotel.onDropCommand('addWallOpening', openingItem(openingKinds[i % 7]), axis.getPointAtPercent(0.47))
  })
  return hotel
}

async function measureBuilding() {
  const { diagramManager, transactor } = kavri
  editor.eraseDiagram()
  diagramManager.setActiveLayer(layerName.structures)
  const id = addHotel().getId()
  EditorState.executeCommand('zoomToFit')
  await settle()
  // Looked up by id on each call, so no element from before an edit or an undo stays in use.
  const hotel = () => agentOf(diagramManager.findById(id)!, Structure)
  const place = (x: number, y: number) => {
    // Pointer events count from the corner of the window, so the position of the canvas is added.
    const point = diagramManager.userPtToDevicePt({ x, y })
    return [point.x + diagramManager.domPosition.x, point.y + diagramManager.domPosition.y] as const
  }
  const unselect = () => diagramManager.shapesUnselectAll()
  // Unselecting is only the preparation, so after the last run the building is still selected.
  const select = await time(() => diagramManager.shapeSelectById(id), unselect)

  // On the long wall at y = 600, and left of x = 125, where a short wall can stand at the
  // earliest.
  const [x, y] = place(60, 3 * FLOOR)
  pointer('pointerdown', x, y, hotel().core)
  const wall = await frameTimes((frame) => pointer('pointermove', x, y + 5 + (frame % 30)))
  pointer('pointerup', x, y + 20)
  await settle()
  const nudge = () => transactor.selectedShapesOffset(0, diagramManager.getUserUnitsPerPixel())
  const undo = await time(() => transactor.transactionUndo(), nudge)

  const argument = [openingItem('structureDoorStandard')]
  startItemDrag({ type: ['command'], command: ['addWallOpening'], commandType: ['structureCmd'], argument })
  const target = hotel().getComponent('dropTarget')
  // Goes along the first long wall inside, from x = 100 to x = 1280.
  const door = await frameTimes((frame) => pointer('pointermove', ...place(100 + 20 * frame, FLOOR), target))
  dragManager.cancel()

  EditorState.executeCommand('draw_structure')
  pointer('pointerdown', ...place(COLUMNS * ROOM, 100))
  const draw = await frameTimes((frame) =>
    pointer('pointermove', ...place(COLUMNS * ROOM + 100 + 5 * frame, 100 + 3 * frame)),
  )
  // Comes before the button goes up, so that the release finds no drawing to finish.
  publish(Topic.drawCancel)
  pointer('pointerup', 0, 0)
  await settle()

  const whole = await dragFrames(hotel().getComponent('selectable')!, ...place(60, 100))
  return {
    draw: draw.median,
    'drag a wall': wall.median,
    'hold a door': door.median,
    'drag the building': whole.median,
    select,
    undo,
  }
}

export default { 'a building of 100 walls and 40 openings': measureBuilding } satisfies Scenes
