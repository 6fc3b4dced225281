import { beforeEach, expect, test } from 'vitest'
import type { EditorMain } from '../EditorMain'
import {
  boxes,
  drag,
  move,
  openTestEditor,
  press,
  release,
  reported,
  undoSteps,
} from '../editor/editor.testing'
import { kavri } from '../kavri'
import { ItemSource } from '../ui'
import { convertSvgToSvgDataUri } from '../utility/UtilitySvg'
import { type LibraryItem, writeLibraryItem } from './libraryItem'

const SYMBOL = `<svg xmlns="http://www.w3.org/2000/svg"><g kvr-agent="layer"><metadata slayer="symbol"/>
  <g kvr-agent="cluster"><rect kvr-role="core" x="-50" y="-20" width="100" height="40"/></g></g></svg>`

let editor: EditorMain
let thumbnail: HTMLElement

/** A library of one item, to the right of the drawing. */
function offer(item: Partial<LibraryItem>, type: string, picture = ''): void {
  const library = document.createElement('div')
  library.style.cssText = 'position:fixed;left:850px;top:100px'
  thumbnail = document.createElement('div')
  thumbnail.style.cssText = 'width:50px;height:50px;background:#ddd'
  thumbnail.innerHTML = `<img class="symbol-thumb-image" src="${picture}" alt="" draggable="false">`
  writeLibraryItem(thumbnail, item)
  library.append(thumbnail)
  document.body.append(library)
  const source = new ItemSource(library, (pressed) => pressed.closest('#test-library > div') ?? thumbnail)
  source.setItem(thumbnail, { type: [type] })
}

beforeEach(async () => {
  thumbnail?.parentElement?.remove()
  editor = await openTestEditor()
})

const OVER_THE_DRAWING: [number, number][] = [
  [870, 120],
  [860, 130],
  [500, 250],
  [480, 240],
]

test('a symbol comes to where it is dropped, selected, in one undo step', async () => {
  offer({ type: 'symbol' }, 'symbol', convertSvgToSvgDataUri(SYMBOL))
  await press([870, 120])
  await move([860, 130])
  await move([480, 240])
  expect(editor.getActiveObserverName()).toBe('dragDrop')
  await release([480, 240])
  expect(boxes()).toEqual([[150, 130, 100, 40]])
  expect([kavri.diagramManager.idsSelectedShapes.length, undoSteps()]).toEqual([1, 1])
  expect([editor.getActiveObserverName(), reported]).toEqual(['ready', []])
  kavri.transactor.transactionUndo()
  expect(boxes()).toEqual([])
})

test('a label dropped where nothing takes it changes nothing', async () => {
  offer({ type: 'labelstreet', name: 'Elm Street' }, 'symbol')
  await drag(OVER_THE_DRAWING)
  expect([boxes(), undoSteps(), editor.getActiveObserverName()]).toEqual([[], 0, 'ready'])
})

test('a drag that leaves the drawing again drops nothing', async () => {
  offer({ type: 'symbol' }, 'symbol', convertSvgToSvgDataUri(SYMBOL))
  await drag([...OVER_THE_DRAWING, [900, 400]])
  expect([boxes(), editor.getActiveObserverName(), reported]).toEqual([[], 'ready', []])
})
