/*
 * Shows either a button for setting the diagram's location or the place with a field for the
 * greatest distance. The location comes in through `showLocation`, which has to be called before
 * the page shows anything, as the constructor renders nothing. Changes of the distance are
 * reported without a value; the listener reads `metres` for it.
 */
import { html, render } from 'lit-html'
import { EditorState } from '../../EditorState'
import { nls } from '../../nls'
import { Limits } from '../../tenum'
import { Button, type TabPage, Widget } from '../../ui'
import { Measurement } from '../../utility/Measurement'
import { MeasurementSpinner } from '../../widget/MeasurementSpinner'

/** What the browser reads of the diagram's location. */
export interface Place {
  latitude: number
  longitude: number
  /**
   * The only part shown here; without it the name stays blank.
   */
  description?: string
}

/** The tab that narrows the list to the surroundings of the diagram. */
export class NearPage extends Widget implements TabPage {
  readonly title = nls.nlsTemplateManager.showTemplatesNearLocation
  private readonly distance: MeasurementSpinner
  /**
   * Field initialisers run after `super()`, so `own` can already be used here.
   */
  private readonly setButton = this.locationButton('set', nls.nlsTemplateManager.setLocationLabel)
  private readonly changeButton = this.locationButton('change', nls.nlsTemplateManager.changeLocationLabel)

  constructor(onDistance: () => void) {
    super({ id: 'kvr-template-mgr-near-loc-pane' })
    const { templateMinDistance, templateMaxDistance } = Limits
    const { convertFeetToStandardUnits: toInches, convertFromStandardUnits } = Measurement
    this.distance = this.own(
      new MeasurementSpinner({
        id: 'kavri-template-distance-selector',
        className: 'kavriTemplateDistanceSelector',
        label: nls.nlsTemplateManager.maximumDistanceLabel,
        limits: { min: toInches(templateMinDistance), max: toInches(templateMaxDistance) },
        // The limit's number taken as inches: some five miles.
        value: convertFromStandardUnits(templateMaxDistance) / 2,
        delta: 'major',
        promptMessage: '',
        intermediateChanges: true,
        onChange: onDistance,
      }),
    )
    // Listens to the typing itself besides the spinner's `onChange`, so `onDistance` must bear
    // being called more than once for a change.
    this.listen(this.distance.control, 'input', onDistance)
  }

  /** Nothing while the field is empty or wrong. */
  get metres(): number | undefined {
    const typed = this.distance.readTyped()
    if (typed === null || !this.distance.isValid()) return undefined
    // The typed number is in the unit of the display: 1000 stays 1000 with metres, and becomes
    // 304.8 with feet.
    return Measurement.currentUom === 'meters' ? typed : Measurement.convertFeetToMeters(typed)
  }

  /**
   * Both blocks are always rendered and one is hidden, so the buttons and the typed distance
   * outlast a change of place.
   */
  showLocation(place: Place | undefined): void {
    const { setLocationText, templatesNearLabel, maximumDistanceLabel } = nls.nlsTemplateManager
    render(
      html`<div id="kvr-template-mgr-set-loc" ?hidden=${!!place}>
          <span>${setLocationText}</span> ${this.setButton.domNode}
        </div>
        <div id="kvr-template-mgr-near-loc" ?hidden=${!place}>
          <span>${templatesNearLabel}: <b id="kvr-template-mgr-location-txt" dir="auto">${place?.description}</b></span>
          ${this.changeButton.domNode}
          <span>${maximumDistanceLabel}</span> ${this.distance.domNode}
        </div>`,
      this.domNode,
    )
  }

  private locationButton(kind: string, label: string): Button {
    // Only asks for a location; the page changes when `showLocation` is called with the new one.
    const onClick = () => EditorState.executeCommand('requestLocation')
    return this.own(new Button({ id: `kvr-template-mgr-${kind}-loc-btn`, label, onClick }))
  }
}
