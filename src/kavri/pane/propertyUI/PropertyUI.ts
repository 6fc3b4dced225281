import { nls } from '../../nls'
import { Topic } from '../../tenum'
import { publish, type Subscription, subscribe } from '../../topic'
import { anchors, focusFirst, Tabs, Widget } from '../../ui'
import type { ShapeGetter } from '../../widget/_MixinShapeValueSelector'
import type { PageTopic, Section, SectionType } from './Section'

type Page = Section<object>
export type PageType = SectionType<object>

/** Tabs that the dialog follows when another page needs more room; it doesn't get narrower again. */
class PropertyTabs extends Tabs<Page> {
  override selectPage(page: Page): void {
    this.domNode.style.minWidth = `${this.domNode.offsetWidth}px`
    super.selectPage(page)
    publish(Topic.repositionPropertyUI)
    page.onSelect()
  }
}

/** The pages for one kind of selection. It reads the selected shapes anew with every change. */
export class PropertyUI extends Widget {
  private readonly tabs: PropertyTabs | undefined
  private readonly pages: readonly Page[]
  /** Pages that come and go with the selection. */
  private readonly passingPages: Map<PageType, Page | undefined>
  private getters: readonly ShapeGetter[] = []
  private updates: Subscription | undefined
  private isShown = false
  /** The page that has been told that it is in sight. */
  private shownPage: Page | undefined

  constructor(
    readonly name: string,
    pages: readonly PageType[],
  ) {
    super({ className: anchors.propertyUI })
    this.pages = pages.filter(({ isFor }) => !isFor).map((type) => type.make())
    this.passingPages = new Map(pages.filter(({ isFor }) => isFor).map((type) => [type, undefined]))
    const hasTabs = pages.length > 1 || pages[0]?.keepsTab
    this.addClass(hasTabs ? 'kavriTabContainerPropertyUI' : 'kavriContentPanePropertyUI')
    for (const { primaryClass } of pages) this.addClass(primaryClass)
    if (hasTabs) {
      this.tabs = this.own(new PropertyTabs()).placeAt(this)
      for (const page of this.pages) this.tabs.addPage(page)
      this.tabs.onSelect = () => this.isShown && this.onShow()
    } else for (const page of this.pages) this.own(page).placeAt(this)
    this.own(subscribe(Topic.uomChange, () => this.load()))
  }

  /** The selected shapes; setting them shows their values. */
  get shapeGetters(): readonly ShapeGetter[] {
    return this.getters
  }

  set shapeGetters(getters: readonly ShapeGetter[]) {
    this.getters = getters
    this.load()
  }

  /** The open page, by its topic; an unknown topic opens the first. */
  get topic(): PageTopic | undefined {
    return this.tabs?.selectedPage?.topic
  }

  set topic(topic: string | null | undefined) {
    const page = this.pages.find((other) => other.topic === topic) ?? this.pages[0]
    if (!page) return
    if (this.tabs) this.tabs.selectPage(page)
    else page.onSelect()
  }

  openPageOf({ domNode }: Widget): void {
    const page = this.tabs?.pages.find((other) => other.domNode.contains(domNode))
    if (page) this.tabs?.selectPage(page)
  }

  /** Puts the focus on the first control of the open page; false when it has none. */
  focusPage(): boolean {
    const page = this.tabs?.selectedPage ?? this.pages[0]
    return page !== undefined && focusFirst(page.domNode)
  }

  /** The dialog shows the pages, with their values. */
  onShow(): void {
    this.isShown = true
    this.tellShown(this.tabs?.selectedPage ?? this.pages[0])
  }

  /** The pages are about to go: they write what is still being entered. */
  onHide(): void {
    this.isShown = false
    this.tellShown(undefined)
  }

  private tellShown(page: Page | undefined): void {
    const before = this.shownPage
    if (page === before) return
    this.shownPage = page
    before?.onHide()
    page?.onShow()
  }

  override destroy(): void {
    this.updates?.remove()
    super.destroy()
  }

  /** Deaf to the updates that it may cause itself; it listens again even after a failure. */
  private load(): void {
    this.updates?.remove()
    if (!this.getters.length) return
    try {
      const opened = this.refreshPassingPages()
      for (const page of this.tabs?.pages ?? this.pages) page.update(this.getters)
      if (opened) this.tabs?.selectPage(opened)
    } catch (error) {
      publish(Topic.exceptionOccurred, error, 1200, nls.errorMessages.propertyUIUpdate1200)
    } finally {
      this.updates = subscribe(Topic.diagramUpdated, () => this.load())
    }
  }

  /** Answers a page that has come, and is to be opened. */
  private refreshPassingPages(): Page | undefined {
    let opened: Page | undefined
    for (const [type, page] of this.passingPages) {
      const isWanted = type.isFor?.(this.getters) === true
      if (isWanted === Boolean(page)) continue
      const added = isWanted ? type.make() : undefined
      if (added) this.tabs?.addPage(added, type.comesFirst ? 0 : undefined)
      if (added && type.comesFirst) opened = added
      if (page && page === this.shownPage) this.tellShown(undefined)
      if (page) this.tabs?.removePage(page)
      this.passingPages.set(type, added)
    }
    return opened
  }
}
