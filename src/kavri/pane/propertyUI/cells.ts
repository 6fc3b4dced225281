import { nls } from '../../nls'
import type { Widget } from '../../ui'
import { type SelectorName, selectors } from '../../widget/selectors'
import type { Section, SectionType } from './Section'

export type CoreText = keyof typeof nls.core

export interface CellLook {
  /** Text before the control. */
  label?: CoreText
  /** Text after a check box; a click on it counts for the box. */
  boundLabel?: CoreText
  labelId?: string
  /** A colon behind the label. */
  colon?: boolean
  /** Room before the cell. */
  gap?: 'small' | 'wide'
}

/** What a cell adds to its row. */
export interface CellContent<Part> {
  /** What pages know it as. */
  part: Part
  node?: HTMLElement
  widget?: Widget
  section?: Section<object>
}

/** One thing in a row. */
export interface Cell<Part = unknown> extends CellLook {
  make(row: Widget): CellContent<Part>
}

type Made<Name extends SelectorName> = ReturnType<(typeof selectors)[Name]>
type Settings<Name extends SelectorName> = Parameters<(typeof selectors)[Name]>[0]

/** A control from the table of selectors. */
export function item<Name extends SelectorName>(
  name: Name,
  { settings, ...look }: CellLook & { settings?: Settings<Name> } = {},
): Cell<Made<Name>> {
  const make = selectors[name] as (settings?: Settings<Name>) => Made<Name>
  return {
    ...look,
    make() {
      const widget = make(settings)
      return { part: widget, node: widget.domNode, widget }
    },
  }
}

/** Controls that several pages share, in rows of their own. */
export const group = <Parts extends object>(type: SectionType<Parts>): Cell<Parts> => ({
  make() {
    const section = type.make()
    return { part: section.parts, node: section.domNode, widget: section, section }
  },
})

/** A text in place of a control. */
export const text = (key: CoreText): Cell<HTMLElement> => ({
  make() {
    const node = document.createElement('span')
    node.className = 'kavriPropertyLabel'
    node.textContent = nls.core[key]
    return { part: node, node }
  },
})

/** The row itself, for pages that show and hide it. */
export const wholeRow = ({ hidden = false } = {}): Cell<Widget> => ({
  make(row) {
    row.visible = !hidden
    return { part: row }
  },
})
