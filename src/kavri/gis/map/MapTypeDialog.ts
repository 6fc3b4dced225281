import { html } from 'lit-html'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { ConfirmDialog, Select } from '../../ui'

/** The kinds of map that a source has. */
export interface MapTypes {
  /** Part of the ids of its dialog. */
  name: string
  topId?: string
  /** Each with the format that suits its pictures: photographs are smaller as JPEG. */
  choices: readonly (readonly [type: string, label: string, format: 'png' | 'jpeg'])[]
}

/** Lets the user choose among photographs, roads and the like. */
export class MapTypeDialog extends ConfirmDialog {
  private readonly list: Select

  constructor({ name, topId = `kvr-${name}-options-top`, choices }: MapTypes) {
    super({ id: `kvr-${name}-map-options`, title: nls.core.configureMap })
    const options = choices.map(([value, label]) => ({ value, label }))
    this.list = this.own(new Select({ id: `kvr-${name}-map-type`, options }))
    this.okButton.domNode.id = `kavri-${name}-options-ok-button`
    this.cancelButton.domNode.id = `kavri-${name}-options-cancel-button`
    this.content = html`<label id=${topId} class="kvr-map-type">
      ${nls.core.mapType}&nbsp;${this.list.domNode}
    </label>`
    this.onExecute = () => {
      const service = kavri.gis.getCurrentMapService()
      const [type, , format] = choices.find(([value]) => value === this.list.value)!
      if (service) publish(Topic.cmdSetMapServiceConfig, service, { type, format })
    }
  }

  show(type: string | undefined): void {
    if (this.list.options.some(({ value }) => value === type)) this.list.value = type!
    void this.present()
  }
}
