/*
 * Plays a user at the property pages: it builds the pages for the selected shapes, picks one
 * usable field by chance and works it with the events that the pages listen for. The pages last
 * for one call only and reach the shapes through getters.
 */
import { kavri } from '../kavri'
import { choosePropertyUI, createPropertyUI } from '../pane/propertyUI'
import { agentOf } from '../shape/agents'
import type { Chance } from './randomEdits.testing'

const TEXTS = ['Parked', '12', '5 ft', '0.5', '']
/** Those that the selected shapes don't have are hidden; the other tabs can be opened. */
const HIDDEN = '[style*="display: none"]:not([role=tabpanel])'
const FIELDS = `:is(input, textarea, select):not(:disabled, [readonly], ${HIDDEN} *)`

/** For tests: uses a field on the property pages that the selected shapes have in common. */
export function useSomeField(chance: Chance): void {
  // Looks the shape up by id at each call, so a getter still finds it when another element has
  // taken its place, and gives undefined once it is gone.
  const getters = kavri.diagramManager.idsSelectedShapes.map((id) => () => {
    const shape = kavri.diagramManager.findById(id)
    return shape ? agentOf(shape) : undefined
  })
  const pages = createPropertyUI(choosePropertyUI(getters)).placeAt(document.body)
  try {
    pages.shapeGetters = getters
    pages.onShow()
    const field = chance.of([...pages.domNode.querySelectorAll<HTMLInputElement>(FIELDS)])
    if (field) use(field, chance)
  } finally {
    pages.onHide()
    pages.destroy()
  }
}

function use(field: HTMLInputElement | HTMLSelectElement, chance: Chance): void {
  if (field instanceof HTMLSelectElement) {
    field.selectedIndex = Math.floor(chance.upTo(field.options.length))
    tell(field, 'change')
  } else if (field.type === 'checkbox') field.click()
  else if (field.role === 'spinbutton' && chance.upTo(2) < 1) holdKey(field)
  else type(field, chance.of(TEXTS))
}

const tell = (field: HTMLElement, event: string) => field.dispatchEvent(new Event(event, { bubbles: true }))

function holdKey(field: HTMLElement): void {
  for (let count = 0; count < 4; count++)
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true }))
}

function type(field: HTMLInputElement, text: string): void {
  field.focus()
  // Starts at 0 for an empty text, so that the field is still emptied and an input event sent;
  // '12' sends '1', then '12'.
  for (let length = Math.min(1, text.length); length <= text.length; length++) {
    field.value = text.slice(0, length)
    tell(field, 'input')
  }
  tell(field, 'change')
  field.blur()
}
