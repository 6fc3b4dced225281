/*
 * Keeps the map strip, the map's tab and the error area in step with what the editor reports about
 * locations, sources, opacity and failures. Editor events update a few fields, and refresh then
 * derives the visibility of the controls from them. In the other direction, buttons, selector and
 * slider run editor commands. The selected source has no field of its own: it is read from the
 * selector, where -1 stands for none.
 */
import { format, nls } from '../../nls'
import type { CommandId } from '../../service/commands'
import { Button, Select, type SelectOption, Slider, Widget } from '../../ui'
import { type Entry, fill, type ToolbarEditor, text } from './entries'
import type { ToolbarTabs } from './tabs'

interface MapSource {
  value: number
  label: string
  data?: { selected?: boolean; hasConfigDialog?: boolean }
}

interface MapLocation {
  description?: string
}

const NO_SOURCE = -1
const labels = nls.nlsToolbar

function group(id: string, ...entries: Entry[]): Widget {
  const created = new Widget({ id, className: 'kvr-tbar-group' }, document.createElement('span'))
  fill(created, entries)
  return created
}

/** Location, source and opacity of the map, and the strip that tells of its errors. */
export class MapControls {
  private mapLocation: MapLocation | undefined
  private locationServiceAvailable = false
  private mapServicesAvailable = false
  /**
   * True while onSourceChosen runs its commands, so that a mapServiceChange event raised by them
   * is not handled as a change from elsewhere.
   */
  private mapServiceChangeInProgress = false
  private mapError = false
  private sources: MapSource[] = []
  /**
   * The opacity last sent by sendOpacity. It also gives the slider its first value, so it has to
   * stay above the slider's field.
   */
  private sentOpacity = 0.8

  /**
   * Fields are initialized from top to bottom, so the buttons must stay above the groups that hold
   * them. Their click handlers read the editor only when clicked, by which time the constructor
   * has set it.
   */
  private readonly setLocationButton = this.button('requestLocation', nls.core.setLocation)
  private readonly getMapButton = this.button('requestMap', nls.core.getMap)
  private readonly changeLocationButton = this.button('requestLocation', labels.changeMapLabel)
  private readonly mapOptionsButton = this.button('configureMapService', labels.mapConfigureLabel)
  private readonly mapRemoveButton = this.button('removeMap', labels.removeMapLabel)
  private readonly mapErrorRefreshButton = this.errorButton('refreshMap', nls.core.refreshMap)
  private readonly mapErrorRemoveButton = this.errorButton('removeMap', labels.removeMapLabel)
  private readonly locationLabel = Object.assign(document.createElement('span'), {
    id: 'kvr-location-description-label',
  })
  private readonly errorMsg = Object.assign(document.createElement('span'), { id: 'kvr-tbar-error-msg' })
  private readonly mapServiceSelector = new Select({
    id: 'kvr-toolbar-mapServiceSelector',
    label: labels.mapSource,
    onChange: (value) => this.onSourceChosen(Number(value)),
  })
  private readonly mapOpacitySlider = new Slider({
    id: 'opacitySlider',
    minimum: 0,
    maximum: 1,
    step: 0.01,
    value: this.sentOpacity,
    intermediateChanges: true,
    onChange: (value) => this.sendOpacity(value),
  })

  private readonly setLocationGroup = group(
    'kvr-set-location-group',
    this.setLocationButton,
    this.getMapButton,
  )
  private readonly manageLocationGroup = group(
    'kvr-manage-location-group',
    this.locationLabel,
    this.changeLocationButton,
  )
  private readonly addMapGroup = group(
    'kvr-add-map-group',
    text(labels.mapSource),
    this.mapServiceSelector,
    this.mapOptionsButton,
    this.mapRemoveButton,
    this.mapOpacitySlider,
  )
  readonly groups = [this.setLocationGroup, this.manageLocationGroup, this.addMapGroup]

  constructor(
    private readonly editor: ToolbarEditor,
    private readonly tabs: ToolbarTabs,
    private readonly errorArea: Widget,
  ) {
    fill(errorArea, [this.errorMsg, this.mapErrorRefreshButton, this.mapErrorRemoveButton])
    editor.on('mapServicesUpdate', (sources: MapSource[]) => this.onSourcesUpdate(sources))
    editor.on('mapServiceChange', (_label: string, index?: number) => this.onSourceChanged(index))
    editor.on('mapOpacityChange', (opacity: unknown) => this.onOpacityChanged(opacity))
    editor.on('mapRemoved', () => this.hideError())
    editor.on('mapUpdateEnd', (error?: string) =>
      error ? this.showError(error, true, false) : this.hideError(),
    )
    editor.on('mapServiceUnavailable', (serviceLabel: string) => this.onSourceUnavailable(serviceLabel))
    editor.on('locationSet', (location: MapLocation) => {
      this.mapLocation = location
      this.refresh()
    })
    editor.on('locationServicesUpdate', (services: unknown[]) => {
      this.locationServiceAvailable = services.length > 0
      this.refresh()
    })
  }

  /** Shows what makes sense now: a map needs a location, and a location a service that finds it. */
  refresh(): void {
    // An error overrides the usual conditions: the group with the remove button and the map tab
    // stay visible even without a location or a service, so the user can still get rid of the map.
    const { mapLocation, locationServiceAvailable, mapServicesAvailable, mapError } = this
    this.setLocationGroup.visible = mapLocation === undefined
    this.manageLocationGroup.visible = mapLocation !== undefined
    this.setLocationButton.disabled = this.changeLocationButton.disabled = !locationServiceAvailable
    this.locationLabel.textContent = this.locationLabel.title = mapLocation?.description ?? ''

    // With -1 selected nothing is found, which hides the options button and the slider, and the
    // remove button as well unless there is an error.
    const selected = this.sources.find(({ value }) => value === this.selectedSource && value >= 0)
    this.addMapGroup.visible = (mapServicesAvailable && mapLocation !== undefined) || mapError
    this.mapOptionsButton.visible = selected?.data?.hasConfigDialog === true
    this.mapRemoveButton.visible = selected !== undefined || mapError
    this.mapOpacitySlider.visible = selected !== undefined && !mapError

    const isOfUse = mapServicesAvailable && (locationServiceAvailable || mapLocation)
    if (isOfUse || mapError) this.tabs.show('map', true)
    else {
      // Home is selected before the map tab is hidden, so the tab being hidden isn't left as the
      // selected one.
      this.tabs.select('home')
      this.tabs.show('map', false)
    }
  }

  private get selectedSource(): number {
    return Number(this.mapServiceSelector.value ?? NO_SOURCE)
  }

  private set selectedSource(value: number) {
    this.mapServiceSelector.set('value', String(value), false)
  }

  private button(id: CommandId, label: string): Button {
    return new Button({ label, onClick: () => this.editor.executeCommand(id) })
  }

  private errorButton(id: CommandId, label: string): Button {
    const button = this.button(id, label)
    button.addClass('kvr-tbar-map-error-button')
    return button
  }

  /**
   * An empty list only marks the services as unavailable; the earlier sources and options stay in
   * place.
   */
  private onSourcesUpdate(sources: MapSource[]): void {
    this.mapServicesAvailable = sources.length > 0
    if (sources.length) {
      // Worked out before the options are replaced, so it rests on the choice made from the old
      // list. With new sources 0 and 1, a selected 1 stays, while a selected 3 or -1 becomes 0.
      const kept = sources.some(({ value }) => value === this.selectedSource) ? this.selectedSource : 0
      this.sources = sources
      const none: SelectOption = {
        value: String(NO_SOURCE),
        label: labels.noMapServiceSelection,
        disabled: true,
      }
      const options = sources.map(({ value, label }) => ({ value: String(value), label }))
      this.mapServiceSelector.options = [...options, none]
      this.selectedSource = kept
    }
    this.refresh()
  }

  /**
   * Choosing 2 runs setMapService with 2 and then getMap; a negative index runs removeMap as the
   * second command. The flag is cleared even if a command throws, or later source changes would be
   * ignored.
   */
  private onSourceChosen(index: number): void {
    this.mapServiceChangeInProgress = true
    try {
      this.editor.executeCommand('setMapService', index)
      this.editor.executeCommand(index < 0 ? 'removeMap' : 'getMap')
    } finally {
      this.mapServiceChangeInProgress = false
    }
    this.refresh()
  }

  private onSourceChanged(index: number | undefined): void {
    if (this.mapServiceChangeInProgress) return
    // A missing, fractional or negative index counts as no source: undefined, 1.5 and -3 all
    // become -1, while 2 stays 2.
    const wanted = Number.isInteger(index) && index! >= 0 ? index! : NO_SOURCE
    if (wanted === this.selectedSource) return
    this.selectedSource = wanted
    this.refresh()
  }

  private onSourceUnavailable(serviceLabel: string): void {
    this.selectedSource = NO_SOURCE
    // Must be read before showError, whose refresh makes the map tab visible. If the tab was
    // hidden until now, the error area offers a remove button of its own.
    const removeIsShown = this.tabs.isShown('map')
    this.showError(format(labels.mapServiceUnavailable, { serviceLabel }), false, !removeIsShown)
  }

  /** Brings the tab of the map forward, unless the user has seen it come and may have gone on. */
  private showError(message: string, offerRefresh: boolean, offerRemove: boolean): void {
    // Taken before the flag is set, so a further error replaces the message without switching tabs
    // again. The refresh below has to come before the tab is selected, because it is what shows
    // that tab.
    const isNew = !this.mapError
    this.mapError = true
    this.errorMsg.textContent = message
    this.mapErrorRefreshButton.visible = offerRefresh
    this.mapErrorRemoveButton.visible = offerRemove
    this.errorArea.visible = true
    this.refresh()
    if (isNew) this.tabs.select('map')
  }

  /**
   * The flag is cleared before refresh reads it; without usable services, refresh then hides the
   * map tab again.
   */
  private hideError(): void {
    this.mapError = false
    this.errorMsg.textContent = ''
    this.errorArea.visible = false
    this.refresh()
  }

  private onOpacityChanged(opacity: unknown): void {
    if (typeof opacity === 'number' && Number.isFinite(opacity)) this.mapOpacitySlider.value = opacity
  }

  /** In steps of a twentieth: each one redraws the map. */
  private sendOpacity(value: number | null): void {
    // A slider value of 0.83 gives 16.6, rounded to 17, so 0.85 is sent. A move from 0.8 to 0.81
    // rounds back to 0.8 and sends nothing. Null counts as 0.
    const opacity = Math.round((value ?? 0) * 20) / 20
    if (opacity === this.sentOpacity) return
    this.sentOpacity = opacity
    this.editor.executeCommand('setMapOpacity', opacity)
  }
}
