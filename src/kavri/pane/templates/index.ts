/*
 * Fetches lists of templates, shows them as a table of thumbnails and lets the user preview, turn
 * and apply one. Choosing a tab, typing, a refresh and a new map location all lead to
 * populateTemplates, which picks a request by the state, sends it through ask and has showList
 * build a new table. The table's callbacks bring loaded templates to select, which hands them to
 * the preview, and apply reads them back from there. The counter asked is raised by each request
 * and each removal of a list, so a late answer is dropped. Until show has set a state, refreshing
 * does nothing.
 */
import { html, render } from 'lit-html'
import { getDiagramLocation } from '../../diagram/location'
import { EditorState } from '../../EditorState'
import { gis } from '../../gis/gis'
import { nls } from '../../nls'
import { ComputeService } from '../../service/ComputeService'
import { id, Topic } from '../../tenum'
import { publish, subscribe } from '../../topic'
import { Dialog, Tabs, Widget } from '../../ui'
import { raiseException } from '../../utility/Utility'
import { BrowsePage } from './BrowsePage'
import { NearPage, type Place } from './NearPage'
import { type TemplateAction, TemplatePreview } from './TemplatePreview'
import { type ListedTemplate, type LoadedTemplate, TemplateTable } from './TemplateTable'

export type { TemplateAction }

const TYPING_PAUSE_MS = 750
const NOT_FOUND = 404

/**
 * The two callbacks that end a request, spread as the last arguments of a ComputeService call.
 */
type Answer = [onSuccess: (text: string) => void, onError: (error: Error) => void]

/** What a new list takes over from the one before. */
interface Kept {
  /** The templates to select, best first. */
  ids: string[]
  /**
   * Goes only with the first of the ids; a neighbour that takes over starts at 0.
   */
  rotation: number
  scrollTop: number
}

/** The template browser: lets the user start a diagram from a template of the store. */
export class TemplateManager extends Widget {
  /** Nothing while it is hidden. */
  private state: 'browse' | 'browseOnly' | 'location' | undefined
  /**
   * While undefined, the search near the location gives a message instead of a request.
   */
  private diagramLocation: Place | undefined
  private readonly tabs = this.own(new Tabs())
  private readonly browsePage: BrowsePage
  private readonly nearPage: NearPage
  private readonly preview: TemplatePreview
  private readonly container = Object.assign(document.createElement('div'), {
    id: 'kvr-template-mgr-container',
  })
  /**
   * Replaced with each list, and undefined while one is on its way or a message stands in its
   * place.
   */
  private table: TemplateTable | undefined
  /** Is selected as soon as its thumbnail is there. */
  private next: { templateId: string; rotation: number } | undefined
  /** Counts the requests for lists: only the last one is heard. */
  private asked = 0
  /**
   * One timer for both pages, so typing in one also ends the pause begun in the other.
   */
  private typing: ReturnType<typeof setTimeout> | undefined
  /** What the store didn't find. Missing it again is a failure, or the browser would refresh for ever. */
  private readonly missed = new Set<string>()
  private refreshDialog: Dialog | undefined

  constructor({ templateActions }: { templateActions: readonly TemplateAction[] }) {
    super({ id: 'kavri-tmpl-mgr-bc', className: 'kavri-template-manager' })
    this.browsePage = new BrowsePage({
      onChoice: () => this.populateTemplates(false),
      onTyping: () => this.populateAfterTyping(false),
      onBrowseAll: () => this.browse(),
    })
    this.nearPage = new NearPage(() => this.populateAfterTyping(true))
    this.preview = this.own(
      new TemplatePreview({
        actions: templateActions,
        onActionComplete: () => this.refresh(true),
        onSelect: () => this.apply(),
        onCancel: () => {
          this.hide()
          publish(Topic.showEmptyDiagramInfo, true)
        },
      }),
    )
  }

  override startup(): void {
    const { tabs, container, preview } = this
    tabs.addPage(this.browsePage)
    tabs.addPage(this.nearPage)
    tabs.onSelect = (page) => (page === this.browsePage ? this.browse() : this.switchToLocation())
    render(
      html`<div class="kavriTemplateManagerCenter">${tabs.domNode} ${container}</div> ${preview.domNode}`,
      this.domNode,
    )
    this.showStatus()
    // Only a plain true keeps the selection; handleNotFound publishes no value and so starts
    // afresh.
    this.own(subscribe(Topic.refreshTemplateManager, (keepSelection) => this.refresh(keepSelection === true)))
    this.own(
      subscribe(Topic.mapLocationChanged, () => {
        this.setLocation(getDiagramLocation())
        this.populateTemplates(true)
      }),
    )
    // removeList stops the typing timer and outdates open requests, so no answer builds a table
    // afterwards.
    this.own({ remove: () => this.removeList() })
  }

  show(diagramLocation?: Place): void {
    this.placeAt(document.getElementById('kavri-template-manager')!)
    this.setLocation(diagramLocation)
    // Each time the browser is shown, something missing may again cause one refresh.
    this.missed.clear()
    // If the page is already selected, browse is called directly; otherwise it is reached through
    // onSelect.
    if (this.tabs.selectedPage === this.browsePage) this.browse()
    else this.tabs.selectPage(this.browsePage)
  }

  hide(): void {
    // Without a state, a refresh or a changed map location asks for nothing until show is called.
    this.state = undefined
    this.removeList()
    this.select(undefined)
    this.browsePage.clearSearch()
  }

  /** Asks for the list again; when browsing, for the groups first. */
  refresh(keepSelection: boolean): void {
    // The groups come first when browsing because the request for the list reads the chosen group.
    if (this.state === 'location') this.populateTemplates(keepSelection)
    else if (this.state) this.populateGroups(() => this.populateTemplates(keepSelection))
  }

  private setLocation(location: Place | undefined): void {
    this.diagramLocation = location
    this.nearPage.showLocation(location)
  }

  private browse(): void {
    // Looked up at each call, so a location service set up later counts from the next time the
    // user browses. With browseOnly, switchToLocation returns at once.
    this.state = gis.locationServiceIsAvailable() ? 'browse' : 'browseOnly'
    this.refresh(false)
  }

  /** Without a location service the list stays what it is. */
  private switchToLocation(): void {
    if (this.state !== 'browse') return
    this.state = 'location'
    this.refresh(false)
  }

  private populateGroups(then: () => void): void {
    const onGroups = (names: string[]) => {
      this.browsePage.setGroups(names)
      then()
    }
    // The request for groups uses the same counter as the lists. If another request overtakes it,
    // its answer is dropped and then isn't called.
    this.ask(
      (...answer) => ComputeService.getTemplateGroups(...answer),
      onGroups,
      (error) => {
        this.showMessage(nls.nlsTemplateManager.templateGroupError)
        raiseException(1261, nls.errorMessages.unableToLoadTemplateGroups1261, error)
      },
    )
  }

  private populateAfterTyping(keepSelection: boolean): void {
    clearTimeout(this.typing)
    this.typing = setTimeout(() => this.populateTemplates(keepSelection), TYPING_PAUSE_MS)
  }

  private populateTemplates(keepSelection: boolean): void {
    if (!this.state) return
    // Must come before removeList, because the neighbours of the selected template are read from
    // the table.
    const kept = keepSelection ? this.noteSelection() : undefined
    const request = this.listRequest()
    if (typeof request === 'string') {
      this.showMessage(request)
      return
    }
    // Must come before ask: removing the list raises the counter, which would outdate a request
    // already sent.
    this.removeList()
    this.showStatus({ isBusy: true })
    this.ask<ListedTemplate>(
      request,
      (templates) => this.showList(templates, kept),
      (error) => this.showListFailure(error),
    )
  }

  private noteSelection(): Kept {
    const { template, rotation } = this.preview
    // In a list of seven, t5 and t6 form the second row, so with t5 selected the ids are t5, t6.
    // Without a table only the template itself is kept, and without a template nothing.
    const ids = template ? (this.table?.idsAround(template.templateId) ?? [template.templateId]) : []
    return { ids, rotation, scrollTop: this.container.scrollTop }
  }

  /** The request for the list, or a message that says why there is none. */
  private listRequest(): ((...answer: Answer) => void) | string {
    const { group, searchText } = this.browsePage
    const [place, { metres }] = [this.diagramLocation, this.nearPage]
    if (this.state !== 'location') {
      // Undefined means all groups. An empty string is a group of its own and is passed on.
      if (group === undefined) return (...answer) => ComputeService.findAllTemplates(searchText, ...answer)
      return (...answer) => ComputeService.findTemplates(group, searchText, ...answer)
    }
    if (!place) return nls.nlsTemplateManager.noDiagramLocation
    // With no distance to search within, the user reads that nothing matches and the store isn't
    // asked.
    if (metres === undefined) return nls.nlsTemplateManager.searchNoResults
    return (...answer) =>
      ComputeService.findTemplatesByLocation(place.latitude, place.longitude, metres, ...answer)
  }

  /** Asks the store for a list; the answer to an earlier question is dropped. */
  private ask<Item>(
    request: (...answer: Answer) => void,
    onList: (list: Item[]) => void,
    onError: Answer[1],
  ) {
    // If this is request 3 and the list is then removed, the counter stands at 4, and both the
    // answer and the error of request 3 are ignored.
    const number = ++this.asked
    const answer = (text: string) => {
      const list = parseList<Item>(text)
      // Text that isn't a list takes the same path as a failed request.
      if (list) onList(list)
      else onError(new Error('The template store has sent no list.'))
    }
    request(
      (text) => number === this.asked && answer(text),
      (error) => number === this.asked && onError(error),
    )
  }

  private showList(templates: ListedTemplate[], kept?: Kept): void {
    this.showKindOfList()
    if (templates.length === 0) {
      this.showMessage(nls.nlsTemplateManager.searchNoResults)
      return
    }
    const ids = templates.map(({ templateId }) => templateId)
    // With t5, t6 kept and t5 gone, t6 is chosen and its rotation is 0. If none of the kept ids is
    // left, the first template is taken.
    const templateId = kept?.ids.find((each) => ids.includes(each)) ?? ids[0]
    // Must come before next is set, because select clears it.
    this.select(undefined)
    this.next = { templateId, rotation: templateId === kept?.ids[0] ? kept.rotation : 0 }
    this.showStatus()
    this.table = new TemplateTable(templates, {
      container: this.container,
      // Choosing another template clears next, so the awaited one doesn't take the selection back
      // when it arrives late.
      onLoad: (loaded) =>
        loaded.templateId === this.next?.templateId && this.select(loaded, this.next.rotation),
      // A second click on the selected template changes nothing, so a double click applies it with
      // the rotation already set.
      onChoose: (chosen) => chosen === this.preview.template || this.select(chosen),
      onApply: () => this.apply(),
      onFailure: (failedId, error) => this.handleNotFound(`template ${failedId}`, error),
    })
    // The table is in the container by now, so there is something to scroll. A kept position is
    // restored first, and reveal then moves it only as far as the row needs.
    this.container.scrollTop = kept?.scrollTop ?? 0
    if (kept) this.table.reveal(templateId)
    // Comes last because it starts fetching: onLoad marks the selected cell through this.table.
    this.table.startup()
  }

  private showListFailure(error: Error): void {
    this.showKindOfList()
    const { group, searchText } = this.browsePage
    // Something not found for the first time leads to a refresh and raises no exception.
    if (this.handleNotFound(`group ${group}`, error)) return
    const summary = nls.errorMessages.unableToLoadTemplateLibrary1260
    this.showMessage(searchText ? nls.nlsTemplateManager.searchError : summary)
    raiseException(1260, summary, error)
  }

  private showKindOfList(): void {
    // Undefined stands for browsing; an empty string stands for a location without a description.
    this.browsePage.showNearTo(
      this.state === 'location' ? (this.diagramLocation?.description ?? '') : undefined,
    )
  }

  /** The store has changed since the list was made. */
  private handleNotFound(what: string, error: Error & { errorNumber?: number }): boolean {
    // A first 404 for t0 notes "template t0" and returns true; a second one returns false, and the
    // table marks the cell as failed. Errors with another number or none also return false.
    if (error.errorNumber !== NOT_FOUND || this.missed.has(what)) return false
    this.missed.add(what)
    this.browsePage.clearSearch()
    const { templateRefreshTitle: title, templateRefreshMsg: content } = nls.nlsTemplateManager
    this.refreshDialog ??= this.own(new Dialog({ id: id.templateRefreshDialog, title, content }))
    void this.refreshDialog.present()
    // Comes before publishing, since removing the list later could outdate the request that the
    // refresh sends.
    this.removeList()
    publish(Topic.refreshTemplateManager)
    return true
  }

  /** What was asked or typed for it goes with it. */
  private removeList(): void {
    this.asked++
    clearTimeout(this.typing)
    this.table?.destroy()
    this.table = undefined
  }

  private showMessage(message: string): void {
    this.removeList()
    this.select(undefined)
    this.showStatus({ message })
  }

  private showStatus({ isBusy = false, message = '' } = {}): void {
    // The template is the same at each call, so lit-html updates the flags and the text in place
    // and leaves the table in this container alone.
    render(
      html`<div id="kvr-template-mgr-spinner" ?hidden=${!isBusy}><div class="kvr-spinner-div"></div></div>
        <div id="kvr-template-mgr-error" role="status" ?hidden=${!message}>${message}</div>`,
      this.container,
    )
  }

  private select(template: LoadedTemplate | undefined, rotation = 0): void {
    // Any selection, even of nothing, ends the wait for a thumbnail.
    this.next = undefined
    this.table?.mark(template?.templateId)
    this.preview.show(template, rotation)
  }

  private apply(): void {
    const { template, rotation } = this.preview
    // Nothing is applied without a template, or when the preview doesn't accept the rotation.
    if (!template || !this.preview.checkRotation()) return
    EditorState.executeCommand('applyTemplate', template.diagramText, rotation)
    publish(Topic.activateAutoDrawStartOverBtns, false)
  }
}

/**
 * Broken text and JSON such as {} both give undefined. An empty array is a list, which showList
 * answers with a message.
 */
function parseList<Item>(text: string): Item[] | undefined {
  try {
    const list: unknown = JSON.parse(text)
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}
