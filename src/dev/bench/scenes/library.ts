/*
 * Times how fast the symbol library shows its pictures, how fast it is searched, and how smoothly
 * a car is dragged out of it. The pane is built once and shown first by itself, then beside 5000
 * shapes, so the order of the steps decides what each figure means. The drag comes last and needs
 * the folder of required symbols still open, because it takes the first picture it finds.
 */
import { symbolAddress } from '../../../kavri/diagram/symbolAddress'
import { kavri } from '../../../kavri/kavri'
import { SymbolManager } from '../../../kavri/pane/library'
import { readLibrary } from '../../../kavri/pane/library/items'
import { searchLibrary } from '../../../kavri/pane/library/search'
import { id, layerName, Topic } from '../../../kavri/tenum'
import { publish } from '../../../kavri/topic'
import { Widget } from '../../../kavri/ui'
import { Localization } from '../../../kavri/utility/Localization'
import { parseSvg } from '../../../kavri/utility/parseSvg'
import { toUrl } from '../../../kavri/utility/Utility'
import { get } from '../../../kavri/utility/UtilityXhr'
import { frame } from '../../plainEditor'
import {
  centerOf,
  type Figures,
  frameTimes,
  painted,
  pointer,
  type Scenes,
  settle,
  time,
  waitFor,
} from '../stopwatch'
import { fillView } from './shapes'

const all = <Type extends HTMLElement>(selector: string) => [...document.querySelectorAll<Type>(selector)]

const folder = (name: string) => all('#symbols-tree span').find((label) => label.textContent === name)

function arePicturesThere(): boolean {
  // Rows that start below the window's lower edge are left out, so pictures out of view can't hold
  // up the wait.
  const inView = all('.symbol-thumb').filter((row) => row.getBoundingClientRect().top < innerHeight)
  // The length is tested because every() is true of an empty list. A row without an image counts
  // as not ready.
  return inView.length > 0 && inView.every((row) => row.querySelector('img')?.complete)
}

async function showFolder(): Promise<void> {
  folder('Required Symbols')!.click()
  await waitFor(arePicturesThere)
  await painted()
}

/** Across both lanes of a street, so that the car turns. */
async function dragCar(): Promise<Figures> {
  const [picture] = all('.symbol-thumb-svg')
  const from = centerOf(picture)
  const { x, y } = centerOf(kavri.diagramManager.svgroot)
  pointer('pointerdown', from.x, from.y, picture)
  // The pointer goes down 3 pixels a step from y - 90, so step 60 would be at y + 90, the height
  // of the drop.
  const { median, slowest } = await frameTimes((step) => pointer('pointermove', x + step, y - 90 + 3 * step))
  const start = performance.now()
  pointer('pointerup', x, y + 90)
  await painted()
  return { 'drag a car': median, 'drag: slowest frame': slowest, drop: performance.now() - start }
}

async function measure(): Promise<Figures> {
  kavri.baseUrl = new URL('../../../editor/', location.href).href
  const items = readLibrary(
    await get(toUrl(Localization.getResourcePath('Symbols.txt')), { handleAs: 'json' }),
  )
  // Items without a filename add nothing to the list.
  const files = items.flatMap(({ filename }) => filename ?? [])
  const library = new SymbolManager()
  const pane = new Widget({ id: id.kavriRight })
  frame.addPane('side', pane)
  library.placeAt(pane).startup()
  // The sedan comes first for the sake of dragCar. The other names come from files in turn, and
  // start over if there are fewer than 200.
  library.requiredSymbols = {
    symbols: Array.from({ length: 200 }, (_, n) => ({
      filename: n ? files[n % files.length] : 'Large_Sedan',
    })),
  }
  kavri.transactor.changeLayer(layerName.symbols)
  await waitFor(() => folder('Required Symbols'))
  await settle()
  // Favorites is opened beforehand, so that the click on the other folder has something to change.
  const showAnew = () => time(showFolder, () => folder('Favorites')!.click())
  const alone = await showAnew()
  fillView(5000)
  publish(Topic.dropSymbolCenter, parseSvg(await get(symbolAddress('Paved_1'))))
  kavri.transactor.changeLayer(layerName.symbols)
  // Clones make ten times as many separate objects, not the same ones listed ten times.
  const large = Array.from({ length: 10 }, () => structuredClone(items)).flat()
  const figures = {
    'pictures in view, of 200': alone,
    'the same, beside 5000 dimmed shapes': await showAnew(),
    search: await time(() => searchLibrary(items, 'a truck')),
    'search in ten times as many': await time(() => searchLibrary(large, 'a truck')),
  }
  return { ...figures, ...(await dragCar()) }
}

export default { 'the library, and drags over 5000 shapes': measure } satisfies Scenes
