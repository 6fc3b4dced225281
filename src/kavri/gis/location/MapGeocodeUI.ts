/*
 * Wraps a `LocationSearch` in a dialog and hands the result to the callback given to `show`. The
 * dialog is reused, so `show` replaces the service and callback and clears the earlier search.
 * Picking and cancelling both end in `onComplete`.
 */
import { html, type TemplateResult } from 'lit-html'
import { kavri } from '../../kavri'
import { type GeoLocation, isPosition } from '../../mapping/UtilityGis'
import { nls } from '../../nls'
import { id } from '../../tenum'
import { Button, Dialog } from '../../ui'
import { displayIf } from '../../ui/markup'
import type { _GeocodeSchemeBase } from './_GeocodeSchemeBase'
import { LocationSearch } from './LocationSearch'

/** Asks where on earth the diagram, or its case, lies. */
export class GeocodeUI extends Dialog {
  private service: _GeocodeSchemeBase | undefined
  private onComplete: (location?: GeoLocation) => void = () => {}
  private readonly search = this.own(
    new LocationSearch({
      prefix: 'kvr-geocode',
      // Read at search time, as the service is first set by `show`.
      getService: () => this.service,
      onPick: (location) => this.pick(location),
    }),
  )

  constructor() {
    super({ id: id.geocodeUIDialog })
    const cancel = { id: 'kavri-geocode-cancel-button', label: nls.core.cancel, onClick: () => this.cancel() }
    this.own(new Button(cancel)).placeAt(this.part('actions'))
    this.onCancel = () => {
      this.onComplete()
      kavri.diagramManager.updateEmptyDiagramInfoVisibility()
    }
  }

  /** `onComplete` is called once: with the place that was picked, or with nothing. */
  show(
    service: _GeocodeSchemeBase,
    isCasebook: boolean,
    current: GeoLocation | undefined,
    onComplete: (location?: GeoLocation) => void,
  ): void {
    const { core } = nls
    // A request that is still open is answered with nothing before its callback is replaced, or
    // its caller would never hear back.
    if (this.showing) this.onComplete()
    this.service = service
    this.onComplete = onComplete
    this.title = isCasebook ? core.setCasebookLocation : core.setDiagramLocation
    this.search.clearText()
    // Also drops a late answer from the service used before.
    this.search.clearContent()
    const style = displayIf(isPosition(current))
    this.content = html`${this.search.domNode}
      <div id="kvr-geocode-map-center-loc-txt" style=${style}>${core.mapCenterLocationTxt}</div>
      <div id="kvr-geocode-map-center-result" style=${style}>${current?.description}</div>`
    void this.present()
  }

  protected override renderFoot(): TemplateResult {
    return html`<div class="kvr-ui-dialog-actions"></div>`
  }

  private pick(location: GeoLocation): void {
    // A pick after the dialog has closed is ignored, or the callback would run twice.
    if (!this.showing) return
    void this.hide()
    // A place without a position counts as no choice, as after a cancel.
    this.onComplete(isPosition(location) ? location : undefined)
  }
}
