import { nls } from '../../nls'
import { anchors, focusFirst, isTouchMode, Widget } from '../../ui'
import type { ShapeGetter, ShapeValueSelector } from '../../widget/_MixinShapeValueSelector'
import type { Cell, CellContent, CoreText } from './cells'
import { placeInRow } from './layout'

/** Names a page in every language. */
export type PageTopic =
  | 'Size'
  | 'Style'
  | 'Text'
  | 'Visibility'
  | 'Lane'
  | 'Measurement'
  | 'AngleMeasurementAngle'
  | 'Data'
  | 'Evidence'

/** Cells by the names under which pages know them. */
export type Row = Readonly<Record<string, Cell>>

type PartsOfRow<Cells> = { [Name in keyof Cells]: Cells[Name] extends Cell<infer Part> ? Part : never }
type Joined<Union> = (Union extends unknown ? (one: Union) => void : never) extends (all: infer All) => void
  ? All
  : never
export type PartsOf<Rows extends readonly Row[]> = Joined<PartsOfRow<Rows[number]>>

export interface SectionSettings<Rows extends readonly Row[], Api extends object> {
  /** Without one, the section is a group inside pages, or the only page. */
  topic?: PageTopic
  title?: CoreText
  rows: Rows
  /** Shows its tab even when it is the only page. */
  keepsTab?: boolean
  /** A page only for some selections is there while it fits them. */
  isFor?(getters: readonly ShapeGetter[]): boolean
  /** Such a page comes before the others, and is opened when it comes. */
  comesFirst?: boolean
  /** A style class for the property UI that the page is in. */
  primaryClass?: string
  /** What others may do with the section besides using its parts. */
  api?(parts: PartsOf<Rows>): Api
  /** Runs once the selectors show the selected shapes. */
  onChange?(parts: PartsOf<Rows>, severalShapes: boolean): void
  /** Runs after that, and has the last word. */
  afterWalk?(parts: PartsOf<Rows>, getters: readonly ShapeGetter[]): void
  /** The page has come into sight, with its values. */
  onShow?(parts: PartsOf<Rows>): void
  /** It is about to be hidden or destroyed. */
  onHide?(parts: PartsOf<Rows>): void
}

export interface SectionType<Parts extends object> {
  make(): Section<Parts>
  keepsTab?: boolean
  comesFirst?: boolean
  primaryClass?: string
  isFor?(getters: readonly ShapeGetter[]): boolean
}

/** Describes a page, or a group of controls that pages share. */
export const section = <const Rows extends readonly Row[], Api extends object = object>(
  settings: SectionSettings<Rows, Api>,
): SectionType<PartsOf<Rows> & Api> => ({
  make: () => new Section(settings as unknown as SectionSettings<readonly Row[], Api>),
  keepsTab: settings.keepsTab,
  comesFirst: settings.comesFirst,
  primaryClass: settings.primaryClass,
  isFor: settings.isFor,
})

const FOCUS_DELAY_MS = 100

/** A living page or group: it shows the values of the selected shapes, the topmost row first. */
export class Section<Parts extends object> extends Widget {
  readonly parts: Parts
  readonly topic: PageTopic | undefined
  readonly title: string
  private readonly content: CellContent<unknown>[] = []
  private readonly settings: SectionSettings<readonly Row[], object>

  constructor(settings: SectionSettings<readonly Row[], object>) {
    super({ className: 'kavriPropertyPage' })
    const { topic, title = '' } = settings
    this.settings = settings
    this.topic = topic
    this.title = title && nls.core[title]
    const parts: Record<string, unknown> = {}
    for (const row of settings.rows) Object.assign(parts, this.addRow(row))
    this.parts = Object.assign(parts, settings.api?.(parts as never)) as Parts
  }

  /** Shows the values of the selected shapes. */
  update(getters: readonly ShapeGetter[]): void {
    for (const { widget, section } of this.content) {
      if (section) section.update(getters)
      else if (isSelector(widget)) widget.setSelectorValue(getters)
    }
    this.settings.onChange?.(this.parts as never, getters.length > 1)
    this.settings.afterWalk?.(this.parts as never, getters)
  }

  onShow(): void {
    this.settings.onShow?.(this.parts as never)
  }

  onHide(): void {
    this.settings.onHide?.(this.parts as never)
  }

  /** The page has been opened: after a click on its tab, its first control gets the focus. */
  onSelect(): void {
    if (isTouchMode()) return
    setTimeout(() => {
      const { activeElement } = document
      const isOnTab = activeElement?.matches(`.${anchors.propertyUI} [role=tab]:not(:focus-visible)`)
      if (isOnTab && this.visible) focusFirst(this.domNode)
    }, FOCUS_DELAY_MS)
  }

  /** Answers the parts of the row by their names. */
  private addRow(cells: Row): Record<string, unknown> {
    const row = this.own(new Widget({ className: 'kavriPropertyItem' })).placeAt(this)
    const parts = Object.entries(cells).map(([name, cell]) => {
      const content = cell.make(row)
      const { node, widget, part, section } = content
      this.content.push(content)
      if (widget) this.own(widget)
      if (section) {
        section.domNode.className = 'kavriPropertyGroup'
        row.domNode.replaceWith(section.domNode)
      } else if (node) placeInRow(row.domNode, cell, node, widget)
      return [name, part]
    })
    return Object.fromEntries(parts)
  }
}

const isSelector = (widget: Widget | undefined): widget is Widget & ShapeValueSelector<unknown> =>
  widget !== undefined && 'setSelectorValue' in widget
