import { html, type TemplateResult } from 'lit-html'
import { nls } from '../nls'
import { DrawStatus, id, Limits, Topic } from '../tenum'
import { publish } from '../topic'
import { Button, CheckBox, Dialog, type DialogOptions, type DialogPosition } from '../ui'
import { Measurement } from '../utility/Measurement'
import { MeasurementSpinner } from '../widget/MeasurementSpinner'

/** What the dialog needs of the engine that draws a structure wall by wall. Lengths are inches. */
export interface WallDrawing {
  readonly structureAgent: {
    readonly perimeterDrawData?: { drawResumed?: boolean; resumeWallKey?: unknown }
    drawDelete(): unknown
  }
  readonly wallDrawingNow?: {
    readonly key: unknown
    readonly agent: { getPropertyDialogPosition: DialogPosition }
  }
  readonly arrWallAgents: readonly { getInteriorLength(): number; getExteriorLength(): number }[]
  drawTerminate(status: (typeof DrawStatus)['COMPLETE']): unknown
}

export type WallLengthAnswer = (
  isGiven: true,
  length: number,
  isExterior: boolean,
  drawEngine: WallDrawing,
) => void

/** Takes the length of each wall of a measured structure, and steers its drawing. */
export class WallLengthDialog extends Dialog {
  readonly measurementTextBox = this.own(
    new MeasurementSpinner({
      className: 'kvr-wall-length',
      delta: 'major',
      constraints: { min: Limits.minFeatureSize, max: Limits.maxFeatureSize },
      label: nls.nlsWallLengthDialog.wallLengthInputTitle,
    }),
  )
  readonly exteriorCheckbox = this.own(new CheckBox({ className: 'kavriWallLengthExteriorSelector' }))
  readonly doneButton = this.button(nls.nlsWallLengthDialog.stopDrawing, () => this.onDone())
  readonly redrawButton = this.button(nls.nlsWallLengthDialog.redrawWall, () => this.onRedraw())
  readonly continueButton = this.button(nls.nlsWallLengthDialog.drawNextWall, () => this.onContinue(), true)
  private callback: WallLengthAnswer = () => {}
  private drawEngine: WallDrawing | undefined

  constructor(options: DialogOptions = {}) {
    super({
      id: id.wallLengthDialog,
      title: nls.core.wallLengthDialogTitle,
      className: 'kavri-wall-length',
      ...options,
    })
    const { wallLengthInputTitle, exterior } = nls.nlsWallLengthDialog
    this.content = html`<div class="kvr-field-row">
      <span>${wallLengthInputTitle}</span>${this.measurementTextBox.domNode}
      <label for=${this.exteriorCheckbox.control.id}>${exterior}</label>${this.exteriorCheckbox.domNode}
    </div>`
    this.part('actions').append(
      this.doneButton.domNode,
      this.redrawButton.domNode,
      this.continueButton.domNode,
    )
    this.listen<KeyboardEvent>(this.domNode, 'keydown', (event) => this.onWallKey(event), { capture: true })
  }

  show(callback: WallLengthAnswer, drawEngine: WallDrawing): void {
    this.callback = callback
    this.drawEngine = drawEngine
    this.updateLength()
    this.redrawButton.disabled = !this.canRedraw()
    const wall = drawEngine.wallDrawingNow?.agent
    void this.present(true, wall && ((...room) => wall.getPropertyDialogPosition(...room)))
  }

  protected override renderFoot(): TemplateResult {
    return html`<div class="kvr-ui-dialog-actions"></div>`
  }

  private button(label: string, onClick: () => void, primary = false): Button {
    return this.own(new Button({ label, onClick, primary }))
  }

  /** Shows the length of the wall as it has been drawn. */
  private updateLength(): void {
    const wall = this.drawEngine?.arrWallAgents.at(-1)
    const inches = this.exteriorCheckbox.checked ? wall?.getExteriorLength() : wall?.getInteriorLength()
    const length = inches === undefined ? null : Measurement.convertFromStandardUnits(inches)
    this.measurementTextBox.set('value', length, false)
  }

  private isResumeWall(): boolean {
    const { structureAgent, wallDrawingNow } = this.drawEngine!
    const data = structureAgent.perimeterDrawData
    return data?.drawResumed === true && wallDrawingNow?.key === data.resumeWallKey
  }

  /** A new structure keeps its first wall, a resumed one those that it had. */
  private canRedraw(): boolean {
    const { structureAgent, arrWallAgents } = this.drawEngine!
    return structureAgent.perimeterDrawData?.drawResumed ? !this.isResumeWall() : arrWallAgents.length !== 1
  }

  /** Draw Next Wall: a length that isn't valid leaves the wall as it was drawn. */
  private onContinue(): void {
    const length = this.measurementTextBox.isValid() ? this.measurementTextBox.readTyped() : null
    if (length !== null && this.drawEngine) {
      const inches = Measurement.convertToStandardUnits(length)
      this.callback(true, inches, this.exteriorCheckbox.checked, this.drawEngine)
    }
    void this.hide()
  }

  private onDone(): void {
    this.drawEngine?.drawTerminate(DrawStatus.COMPLETE)
    publish(Topic.drawComplete)
    void this.hide()
  }

  private onRedraw(): void {
    if (!this.isResumeWall()) this.drawEngine?.structureAgent.drawDelete()
    void this.hide()
  }

  private onWallKey(event: KeyboardEvent): void {
    const isOnButton = event.target instanceof HTMLButtonElement
    if (event.key === 'Escape') this.onRedraw()
    else if (event.key === 'Enter' && !isOnButton) this.onContinue()
    else return
    event.preventDefault()
    event.stopPropagation()
  }
}
