import { html, nothing, render } from 'lit-html'
import { nls } from '../../nls'
import { Button, Widget } from '../../ui'
import { DegreeSpinner } from '../../widget/DegreeSpinner'
import type { LoadedTemplate } from './TemplateTable'

/** A button that the host adds to the template browser. */
export interface TemplateAction {
  label: string
  /** Calling `onComplete` refreshes the list. */
  action(templateId: string, onComplete: () => void): void
}

export interface TemplatePreviewOptions {
  actions: readonly TemplateAction[]
  onActionComplete(): void
  onSelect(): void
  onCancel(): void
}

/** The side of the browser: the selected template, how it is to be turned, and what can be done with it. */
export class TemplatePreview extends Widget {
  template: LoadedTemplate | undefined
  private readonly rotationSelector = this.own(
    new DegreeSpinner({
      id: 'kavri-template-rotation-selector',
      className: 'kavriTemplateRotationSelector',
      label: nls.nlsTemplateManager.templateRotation,
      delta: 'major',
      value: 0,
      onChange: () => this.refresh(),
    }),
  )
  private readonly selectButton: Button
  private readonly cancelButton: Button
  private readonly actionButtons: Button[]

  constructor({ actions, onActionComplete, onSelect, onCancel }: TemplatePreviewOptions) {
    super({ className: 'kavriTemplateManagerRight' })
    const { select, cancel } = nls.nlsTemplateManager
    this.selectButton = this.own(
      new Button({ id: 'kavri-tmpl-mgr-ok-button', label: select, primary: true, onClick: onSelect }),
    )
    this.cancelButton = this.own(
      new Button({ id: 'kavri-tmpl-mgr-cancel-button', label: cancel, onClick: onCancel }),
    )
    this.actionButtons = actions.map(({ label, action }) =>
      this.own(new Button({ label, onClick: () => action(this.template!.templateId, onActionComplete) })),
    )
    this.show(undefined)
  }

  /** Whole degrees, counter-clockwise. */
  get rotation(): number {
    return this.rotationSelector.value ?? 0
  }

  /** False while the field holds something that is no angle; it then says so. */
  checkRotation(): boolean {
    return this.rotationSelector.isValid() || this.rotationSelector.demand()
  }

  /** A template that lies on a map can't be turned. */
  show(template: LoadedTemplate | undefined, rotation = 0): void {
    this.template = template
    this.rotationSelector.set('value', template?.hasMap ? 0 : rotation, false)
    this.selectButton.disabled = !template
    this.refresh()
  }

  private refresh(): void {
    const { template, rotation } = this
    const { templatePreview, templateRotation } = nls.nlsTemplateManager
    const description = template?.description ?? ''
    const turned = template && `rotate: ${-rotation}deg; scale: ${scaleToFit(template.aspect, rotation)}`
    const canTurn = template && !template.hasMap
    render(
      html`<div class="kavriTemplatePreviewTitle">${templatePreview}</div>
        <div id="kavriTemplatePreviewBox" class="kavriTemplatePreviewBox">
          ${template ? html`<img src=${template.picture} .style=${turned} alt=${template.name ?? ''} />` : nothing}
        </div>
        <div
          id="kavriTemplatePreviewDesc"
          class="kavriTemplatePreviewDesc"
          dir="auto"
          title=${description}
          ?hidden=${!description}
        >${description}</div>
        <div class="kavriTemplateRotation" .style=${canTurn ? '' : 'visibility: hidden'}>
          <div>${templateRotation}</div>
          ${this.rotationSelector.domNode}
        </div>
        <div id="kavri-template-mgr-actions">
          ${template ? this.actionButtons.map(({ domNode }) => domNode) : nothing}
        </div>
        <div class="kavriTemplateButtons">${this.selectButton.domNode} ${this.cancelButton.domNode}</div>`,
      this.domNode,
    )
  }
}

/** Shrinks the larger side of the turned picture's box to that of the upright one. */
function scaleToFit(aspect: number, degrees: number): number {
  const radians = (degrees * Math.PI) / 180
  const [cos, sin] = [Math.abs(Math.cos(radians)), Math.abs(Math.sin(radians))]
  return Math.min(1, Math.max(aspect, 1) / Math.max(aspect * cos + sin, aspect * sin + cos))
}
