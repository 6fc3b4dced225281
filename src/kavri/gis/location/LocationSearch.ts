/*
 * Offers an address box with a search button, and shows beneath it what came of the search. Enter
 * or the button starts `search`, which asks the service supplied by the options and passes its
 * answer, places or an error, to `show`. That method redraws the whole widget from a single
 * outcome. A picked place is checked before it goes to `onPick`. Answers arrive later, so a
 * counter tells the newest search from older ones.
 */
import { html, render } from 'lit-html'
import { checkLocation } from '../../diagram/geoLocation'
import type { GeoLocation } from '../../mapping/UtilityGis'
import { format, nls } from '../../nls'
import { Button, TextBox, Widget } from '../../ui'
import { displayIf, pressable } from '../../ui/markup'
import type { _GeocodeSchemeBase } from './_GeocodeSchemeBase'

export interface LocationSearchOptions {
  /** What the ids of its elements begin with. */
  prefix: string
  className?: string
  getService(): _GeocodeSchemeBase | undefined
  onPick(location: GeoLocation): void
}

/** What stands beneath the text box. */
type Outcome = 'nothing' | 'waiting' | 'noText' | GeoLocation[] | Error

/** A box for an address, and the places that were found for it. */
export class LocationSearch extends Widget {
  private readonly box: TextBox
  private readonly button: Button
  /** Only the newest search is shown. */
  private searches = 0
  /** An Enter that opened the dialog ends in the box, and is not meant for it. */
  private isEnterDown = false

  constructor(private readonly options: LocationSearchOptions) {
    super({ className: `kvr-location-search ${options.className ?? ''}` })
    const { placeholder, search } = nls.core
    this.box = this.own(new TextBox({ placeholder, label: placeholder }))
    this.box.control.id = `${options.prefix}-txtbx`
    this.button = this.own(
      new Button({
        id: `${options.prefix}-search-btn`,
        label: search,
        showLabel: false,
        iconClass: 'kavriSearchIcon',
        onClick: () => this.search(),
      }),
    )
    // An Enter that confirms text in an input method has `isComposing` set and must not start a
    // search, so it leaves the flag false.
    this.listen<KeyboardEvent>(this.box.control, 'keydown', ({ key, isComposing }) => {
      if (key === 'Enter') this.isEnterDown = !isComposing
    })
    this.listen<KeyboardEvent>(this.box.control, 'keyup', ({ key }) => this.onKeyUp(key))
    this.listen(this.box.control, 'selectstart', (event) => event.stopPropagation())
    // Comes last, because `show` places the nodes of the box and the button.
    this.show('nothing')
  }

  override focus(): void {
    this.box.focus()
  }

  /** A search that is under way is forgotten too. */
  clearContent(): void {
    // Raising the counter makes the number held by a pending search stale, so its answer is
    // dropped.
    this.searches++
    this.show('nothing')
  }

  clearText(): void {
    this.box.value = ''
  }

  private onKeyUp(key: string): void {
    if (key === 'Enter' && this.isEnterDown) this.search()
    // With these the user walks among the results.
    else if (key !== 'Tab' && key !== 'Shift') this.show('nothing')
    // Cleared after the test above, so that the next search needs a new keydown in this box.
    if (key === 'Enter') this.isEnterDown = false
  }

  private search(): void {
    const service = this.options.getService()
    if (!service) return
    // Text of nothing but spaces becomes empty. It shows the advice, and the service isn't asked.
    const text = this.box.control.value.trim()
    // If search 1 is still pending when search 2 starts, the answer to 1 finds the counter at 2
    // and is dropped. An empty search counts too, so an older answer can't replace its advice.
    const search = ++this.searches
    const show = (outcome: Outcome) => search === this.searches && this.show(outcome)
    show(text ? 'waiting' : 'noText')
    if (text) service.searchForLocations(text, show, show)
  }

  private show(outcome: Outcome): void {
    const { core, nlsGis } = nls
    const { prefix } = this.options
    // An empty array gives the no-results note, a filled one the list, and an `Error` the failure
    // text. For 'nothing' all of them are hidden.
    const found = Array.isArray(outcome) ? outcome : undefined
    const failure = outcome instanceof Error && format(nlsGis.getLocationError, { message: outcome.message })
    // The notes stay in the document and are hidden by style, so the live region around them
    // remains in place while its content changes.
    const note = (name: string, isShown: boolean, content: unknown) =>
      html`<div id="${prefix}-${name}" class="kvr-location-note" style=${displayIf(isShown)}>${content}</div>`
    const advice = (title: string, detail: string) => html`<b>${title}</b><div>${detail}</div>`
    render(
      html`<div class="kvr-location-entry">${this.box.domNode}${this.button.domNode}</div>
        <div aria-live="polite">
          ${note('no-results', found?.length === 0, advice(core.noResults, core.noResultsDetails))}
          ${note('search-wait', outcome === 'waiting', html`<span class="kvr-geocode-search-spinner"></span>${core.searching}`)}
          ${note('no-criteria-error', outcome === 'noText', advice(core.noCriteriaError, core.noCriteriaErrorDetails))}
          ${note('bad-request-error', failure !== false, failure || '')}
          <div id="${prefix}-results" class="kvr-location-results" style=${displayIf(Boolean(found?.length))}>
            ${found?.map((location, index) => this.row(location, index))}
          </div>
        </div>`,
      this.domNode,
    )
  }

  /** A service may name a place that isn't on earth. */
  private pick(location: GeoLocation): void {
    try {
      // `checkLocation` reports a bad place by throwing. The message then replaces the results,
      // and `onPick` isn't called.
      checkLocation(location)
    } catch (error) {
      this.show(error as Error)
      return
    }
    this.options.onPick(location)
  }

  private row(location: GeoLocation, index: number) {
    const pick = pressable(() => this.pick(location))
    // One handler serves both events: the second argument of `toggle` adds the class on entering
    // and removes it on leaving.
    const mark = ({ type, currentTarget }: PointerEvent) =>
      (currentTarget as Element).classList.toggle('kvr-location-over', type === 'pointerenter')
    return html`<div
      id="result-bing${index}"
      class="kvr-location-result"
      role="button"
      tabindex="0"
      @click=${pick}
      @keydown=${pick}
      @pointerenter=${mark}
      @pointerleave=${mark}
    >${location.description}</div>`
  }
}
