import { html } from 'lit-html'
import { nls } from '../nls'
import { id } from '../tenum'
import { ConfirmDialog, type ConfirmDialogOptions } from '../ui'

/** A question that OK answers with yes; Cancel, the close box and Escape answer it with no. */
class QuestionDialog extends ConfirmDialog {
  show(completionCallback: (isAgreed: boolean) => void): void {
    this.onExecute = () => completionCallback(true)
    this.onCancel = () => completionCallback(false)
    void this.present()
  }
}

const paragraphs = (...texts: string[]) =>
  html`<div style="width: 400px">${texts.map((text) => html`<p>${text}</p>`)}</div>`

/** Asks whether the structures of the diagram are to be moved to their own layer. */
export class MoveStructureDialog extends QuestionDialog {
  constructor(options: ConfirmDialogOptions = {}) {
    const texts = nls.nlsMoveStructure
    super({
      id: id.moveStructureDialogQuestion,
      title: texts.moveStructureDialogTitle,
      className: 'kavri-move-structure-question',
      duration: 1000,
      content: paragraphs(texts.moveStructureQuestionPart1, texts.moveStructureQuestionPart2),
      buttonOk: texts.moveStructureDialogYes,
      buttonCancel: texts.moveStructureDialogNo,
      ...options,
    })
  }
}

/** Tells how a picture is scaled, before the user marks a feature in it. */
export class ScaleImageDialogInstructions extends QuestionDialog {
  constructor(options: ConfirmDialogOptions = {}) {
    super({
      id: id.scaleImageDialogInstructions,
      title: nls.core.scaleImageDialogTitle,
      className: 'kavri-scale-image-instructions',
      content: paragraphs(nls.nlsScaleImage.scaleImgSizeInstructions),
      ...options,
    })
  }
}
