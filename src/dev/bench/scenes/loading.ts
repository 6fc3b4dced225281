/*
 * Times the loading of three kinds of large diagrams, with and without a step to undo. Each scene
 * draws its diagram in an emptied editor, stores it as text and then loads that same text again.
 */
import { drawStreets } from '../../../kavri/diagram/streets/layouts.testing'
import { kavri } from '../../../kavri/kavri'
import { agentOf } from '../../../kavri/shape/agents'
import { createImage } from '../../../kavri/shape/basic/image/create'
import { layerName } from '../../../kavri/tenum'
import { editor } from '../../plainEditor'
import { type Figures, painted, type Scenes, settle, time } from '../stopwatch'
import { fillView } from './shapes'
import { town } from './streets'

/** Pixels. As text, a photograph is 220 kB long. */
const SIDE = 203

/** Of noise, which no format makes smaller. */
function takePhotograph(): string {
  const canvas = document.createElement('canvas')
  canvas.width = SIDE
  canvas.height = SIDE
  const context = canvas.getContext('2d')!
  const pixels = context.createImageData(SIDE, SIDE)
  // Each fourth byte is the alpha and stays at 255, so the picture is opaque. The other bytes are
  // random, and a value above 255 is clamped by the array.
  for (let i = 0; i < pixels.data.length; i++) pixels.data[i] = i % 4 === 3 ? 255 : 256 * Math.random()
  context.putImageData(pixels, 0, 0)
  return canvas.toDataURL('image/png')
}

function addPhotographs(count: number): void {
  for (let i = 0; i < count; i++) {
    const photograph = createImage(takePhotograph(), SIDE, SIDE)
    kavri.transactor.shapeAddOrdered(photograph)
    // Eight stand in a row: number 9 goes to column 1 of row 1, at 203, 203. Of 41, the last one
    // begins a sixth row.
    agentOf(photograph).offset(SIDE * (i % 8), SIDE * Math.floor(i / 8))
  }
}

async function measureLoad(draw: () => unknown): Promise<Figures> {
  await settle()
  editor.eraseDiagram()
  kavri.diagramManager.setActiveLayer(layerName.base)
  draw()
  kavri.diagramManager.shapesUnselectAll()
  await settle()
  // A store without text counts as an empty string, and a failure ends the scene.
  const text = await new Promise<string>((resolve, reject) =>
    editor.store({}, (stored = '') => resolve(stored), reject),
  )
  // The time runs until the load reports success and the result is painted. As load is called as a
  // bare function, neither of the two methods passed in may need its `this`.
  const open = (load: (text: string, onSuccess: () => void) => void) =>
    time(() => new Promise<void>((resolve) => load(text, resolve)).then(painted))
  return {
    load: await open(editor.load),
    'load as a step to undo': await open(editor.loadWithTransaction),
    'undo of that step': await time(
      () => kavri.transactor.transactionUndo(),
      () => editor.loadWithTransaction(text, () => {}),
    ),
    'size in MB': text.length / 1e6,
  }
}

export default {
  'loading 5000 shapes': () => measureLoad(() => fillView(5000)),
  'loading 400 streets': () => measureLoad(() => drawStreets(...town(20, 20))),
  'loading 41 photographs': () => measureLoad(() => addPhotographs(41)),
} satisfies Scenes
