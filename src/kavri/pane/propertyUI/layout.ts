import { nls } from '../../nls'
import { ValueWidget, type Widget } from '../../ui'
import type { CellLook, CoreText } from './cells'

const SPACERS = { small: 'kavriPropertySmallSpaceStyle', wide: 'kavriPropertySpaceStyle' }

function span(className: string, ...children: Node[]): HTMLElement {
  const element = Object.assign(document.createElement('span'), { className })
  element.append(...children)
  return element
}

function labelFor(control: HTMLElement, key: CoreText, { labelId, colon }: CellLook): HTMLElement {
  const label = document.createElement('label')
  label.className = 'kavriPropertyLabel'
  label.htmlFor = control.id
  label.textContent = `${nls.core[key]}${colon ? ':' : ''}`
  if (labelId) label.id = labelId
  return label
}

/**
 * Puts a control at the end of a row. A row consists of fields, which the style sheet sets in columns:
 * a control with a label begins one, and is shown and hidden with it; one without joins the field before.
 */
export function placeInRow(row: HTMLElement, look: CellLook, node: HTMLElement, widget?: Widget): void {
  const { label, boundLabel, gap } = look
  const control = widget instanceof ValueWidget ? widget.control : node
  if (label || boundLabel) control.id ||= `${node.id}-control`
  const holder = span('kavriPropertyControl', node)
  if (boundLabel) holder.append(labelFor(control, boundLabel, look))
  if (widget) widget.frame = holder

  const controlsBefore = row.lastElementChild?.lastElementChild
  if (gap) controlsBefore?.append(span(SPACERS[gap]))
  if (controlsBefore && !label && !boundLabel) {
    controlsBefore.append(holder)
    return
  }
  const field = span('kvr-property-field', span('kvr-property-controls', holder))
  row.append(field)
  if (!label) return
  field.prepend(labelFor(control, label, look))
  if (widget) widget.frame = field
}
