/*
 * Draws a card with the buttons, source choices and opacity slider for the map of the current
 * diagram. It keeps no copy of the map's state: when a topic reports a change, `render` reads the
 * map layer and the `gis` selections again and redraws the whole card. User actions go out as
 * editor commands, and the card follows through the topics.
 */
import { html, render } from 'lit-html'
import { DEFAULT_MAP_OPACITY } from '../../diagram/mapPicture'
import { EditorState } from '../../EditorState'
import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import type { CommandId } from '../../service/commands'
import { Topic } from '../../tenum'
import { publish, Subscriptions } from '../../topic'
import { Slider, Widget } from '../../ui'
import { displayIf, flyoutButton, radioButtons } from '../../ui/markup'
import { gis } from '../gis'

const { core, nlsGis } = nls
/**
 * These lead to `_updateUI`, which also reports whether the diagram is empty. A change of the
 * current service needs just a redraw.
 */
const CHANGES = [Topic.mapServicesUpdate, Topic.mapLocationChanged, Topic.mapRemoved]

/** Location, source and opacity of the map, in the card over the drawing. */
export class AutoDrawMapConfigUI extends Widget {
  /**
   * Made once and placed into the template by its node, so a redraw keeps the same slider and its
   * value.
   */
  private readonly slider = this.own(
    new Slider({
      id: 'autoDrawOpacitySlider',
      label: nlsGis.mapOpacity,
      minimum: 0,
      maximum: 1,
      step: 0.05,
      value: DEFAULT_MAP_OPACITY,
      intermediateChanges: true,
      onChange: (opacity) => EditorState.executeCommand('setMapOpacity', opacity),
    }),
  )

  constructor() {
    super({ className: 'kavri-autodraw-map-config-ui' })
    const on = this.own(new Subscriptions())
    for (const channel of CHANGES) on.subscribe(channel, () => this._updateUI())
    on.subscribe(Topic.currentMapServiceChanged, () => this.render())
    on.subscribe(Topic.mapOpacityChanged, (opacity) => {
      // Opacity 0 is a real value, so the test is against undefined and not for truth.
      if (opacity !== undefined) this.slider.set('value', opacity, false)
    })
  }

  _updateUI(): void {
    this.render()
    publish(Topic.activateAutoDrawStartOverBtns, kavri.diagramManager.isDiagramEmpty())
  }

  private render(): void {
    const map = kavri.diagramManager.getMapLayer()
    // A map counts only together with a location. With a location but no map, the buttons to
    // change the location and to get the map show. With neither, those to set the location and to
    // get the map show.
    const [location, hasMap] = [map.getLocation(), map.hasLocation() && map.hasMap()]
    const sources = gis.getMapServiceSelections()
    // Undefined when no source is selected. The radios then get 0 as the checked value, and the
    // configure button stays hidden.
    const current = sources.find(({ data }) => data.selected)
    const title = location
      ? format(core.mapLocationTitle, { location: location.description })
      : core.configureMaps
    const button = (name: string, label: string, command: CommandId, isShown: boolean) =>
      flyoutButton(`kavri-autodraw-${name}`, label, () => EditorState.executeCommand(command), isShown)
    const radios = radioButtons({
      name: 'autoDrawMapSource',
      idPrefix: 'mapService',
      choices: sources,
      checked: current?.value ?? 0,
      onChange: chooseSource,
    })
    render(
      html`<div class="kavri-autodraw-title-container">
          <div class="kavri-autodraw-title" title=${title}>${title}</div>
        </div>
        <div class="kavri-flyout">
          ${button('change-location', nlsGis.changeLocation, 'requestLocation', location !== undefined)}
          ${flyoutButton('kavri-autodraw-remove-map', nlsGis.removeMap, removeMap, hasMap)}
          ${button('set-location', core.setLocation, 'requestLocation', !location)}
          ${button('get-map', core.getMap, 'requestMap', !hasMap)}
        </div>
        <div class="autodraw-map-container" style=${displayIf(hasMap)}>
          <div class="kavri-autodraw-title2">${nlsGis.mapSource}</div>
          <div id="kavri-autodraw-map-source-radios" role="radiogroup" aria-label=${nlsGis.mapSource}>${radios}</div>
        </div>
        <div class="kavri-flyout">
          ${button('configure-map-source', nlsGis.configureMapSource, 'configureMapService', hasMap && current?.data.hasConfigDialog === true)}
        </div>
        <div class="autodraw-map-container" style=${displayIf(hasMap)}>
          <div class="kavri-autodraw-title2">${nlsGis.mapOpacity}</div>
          ${this.slider.domNode}
        </div>`,
      this.domNode,
    )
  }
}

function chooseSource(index: number): void {
  // The source must be set before the map is fetched, or the picture would come from the earlier
  // source.
  EditorState.executeCommand('setMapService', index)
  EditorState.executeCommand('getMap')
}

function removeMap(): void {
  // The command goes first. If it leads to `mapRemoved`, `_updateUI` publishes its own value for
  // the start-over buttons, and the `true` below has to come after that.
  EditorState.executeCommand('removeMap')
  publish(Topic.hideAutoDrawFlyoutContainer, true)
  publish(Topic.activateAutoDrawStartOverBtns, true)
}
