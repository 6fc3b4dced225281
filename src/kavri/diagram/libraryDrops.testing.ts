import { kavri } from '../kavri'
import { DragDrop } from '../observer/DragDrop'
import { writeLibraryItem } from '../observer/libraryItem'
import { type Item, isFolder, readLibrary } from '../pane/library/items'
import { layerName } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import { convertSvgToSvgDataUri } from '../utility/UtilitySvg'

const FILES = {
  [layerName.base]: 'Streets',
  [layerName.structures]: 'Structures',
  [layerName.symbols]: 'Symbols',
  [layerName.measurement]: 'Field_Measurements',
}

const thumbnails = new Map<string, HTMLElement[]>()

const resource = (path: string) => fetch(`/editor/kavri/resource/${path}`)

async function createThumbnail({ filename, type, name, command, argument }: Item): Promise<HTMLElement> {
  const thumbnail = document.createElement('div')
  writeLibraryItem(thumbnail, { id: filename, type, name, command, argument })
  if (type !== 'symbol') return thumbnail
  const src = convertSvgToSvgDataUri(await (await resource(`symbols/svg/${filename}.svg`)).text())
  thumbnail.append(Object.assign(new Image(), { className: 'symbol-thumb-image', loading: 'lazy' }, { src }))
  return thumbnail
}

/** For tests: gets what the library offers, and the labels of a host. */
export async function fetchLibrary(): Promise<void> {
  const labels = ['labelstreet', 'labelunit'].map((type) => ({ id: type, type, name: 'Main 1' }))
  for (const [layer, file] of Object.entries(FILES)) {
    const items = readLibrary(await (await resource(`locales/en-us/App/${file}.txt`)).json())
    const symbols = items.filter((item) => !isFolder(item))
    // A few hundred are more than random edits ever use.
    const every = Math.ceil(symbols.length / 400)
    const offered = [...symbols.filter((_, i) => i % every === 0), ...labels]
    thumbnails.set(layer, await Promise.all(offered.map(createThumbnail)))
  }
}

/** Those of the active layer. */
export const libraryAtHand = () => thumbnails.get(kavri.diagramManager.getActiveLayerName()!) ?? []

export function dropFromLibrary(thumbnail: Element, point: GeomPoint, target?: Element): void {
  const mode = new DragDrop()
  mode.setDropTarget(target?.id ?? null, point)
  mode.onDrop(null, [thumbnail])
}
