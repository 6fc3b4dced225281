import { id } from '../tenum'
import { type DragItem, type DragSource, dragManager } from '../ui'
import { parseSvg } from '../utility/parseSvg'
import { firstIfArrayOrValue } from '../utility/Utility'
import { getImageSvg } from '../utility/UtilitySvg'

/** An item of the symbol library, as its thumbnail carries it through a drag. */
export interface LibraryItem {
  id: string
  /** "symbol", "labelstreet", "labelunit", or that of a command. */
  type: string
  /** Also the text of a label. */
  name: string
  command: string
  argument: string
  /** Vehicle data: rows as JSON, percent-encoded. */
  data: string
  /** The name that a symbol brings along. */
  label: string
}

const ATTRIBUTES: Readonly<Record<keyof LibraryItem, string>> = {
  id: 'data-kavri-symid',
  type: 'data-kavri-sym-type',
  name: 'data-kavri-sym-name',
  command: 'data-kavri-command',
  argument: 'data-kavri-argument',
  data: 'data-kavri-symbol-data',
  label: 'data-kavri-symbol-label',
}

const FIELDS = Object.entries(ATTRIBUTES) as [keyof LibraryItem, string][]

export function readLibraryItem(thumbnail: Element): LibraryItem {
  const values = FIELDS.map(([field, attribute]) => [field, thumbnail.getAttribute(attribute) ?? ''])
  return Object.fromEntries(values)
}

export function writeLibraryItem(thumbnail: Element, item: Partial<LibraryItem>): void {
  for (const [field, attribute] of FIELDS) thumbnail.setAttribute(attribute, item[field] ?? '')
}

/** The drawing that the thumbnail shows; nothing for a picture of another kind. */
export function readPicture(thumbnail: Element): SVGElement | null {
  const image = thumbnail.querySelector('.symbol-thumb-image')
  return image instanceof HTMLImageElement ? getImageSvg(image) : null
}

/** What drop targets know the item by. */
export function dragTypeOf(item: { type?: string; command?: string; commandType?: string }): string {
  if (item.command && item.commandType) return item.commandType
  return item.type?.startsWith('label') ? item.type : 'symbol'
}

/** What a structure answers for a part that is dragged out of it; each field is a list of one. */
export interface DragCloneItem {
  name?: string[]
  type?: string[]
  command?: string[]
  commandType?: string[]
  argument?: string[]
  svgImageString?: string[]
}

/** Starts a drag like one from the library, with the pointer down on the drawing. */
export function startItemDrag(item: DragCloneItem): void {
  const [type = '', command = '', commandType] = [item.type, item.command, item.commandType].map(
    (list) => firstIfArrayOrValue(list) ?? '',
  )
  const thumbnail = document.createElement('div')
  const name = firstIfArrayOrValue(item.name)
  const argument = firstIfArrayOrValue(item.argument)
  writeLibraryItem(thumbnail, { id: id.dragCloneSymbolID, type, name, command, argument })
  const picture = parseSvg(firstIfArrayOrValue(item.svgImageString) ?? '')
  if (picture) thumbnail.append(picture)
  const dragged: DragItem = { data: item, type: [dragTypeOf({ type, command, commandType })] }
  const source: DragSource = { getItem: () => dragged }
  dragManager.start(source, [thumbnail], true)
}
