import { html } from 'lit-html'
import { nls } from '../../nls'
import { id } from '../../tenum'
import { Dialog } from '../../ui'
import type { Item } from './items'

const text = nls.nls_SymbolInfoDialog

/** Tells where a symbol belongs, in a text that can be copied. */
export class SymbolInfoDialog extends Dialog {
  constructor() {
    super({ id: id.symbolInfoDialog, title: text.symbolInfoDialogTitle, className: 'SymbolInfoDialog' })
  }

  show({ filename, name, collection, tree, region }: Item, hasRing: boolean): void {
    const fields = [
      [text.symbolID, filename],
      [text.symbolName, name],
      [text.symbolCollection, collection],
      [text.symbolTree, tree],
      [text.symbolRegion, region],
      [text.symbolRing, hasRing ? text.symbolYesRing : text.symbolNoRing],
    ]
    const lines = fields.filter(([, value]) => value?.trim()).map((field) => field.join(' '))
    this.content = html`<textarea
      form=""
      id="${this.id}_infoText"
      class="infoTextArea"
      aria-label=${text.symbolInfoDialogTitle}
      rows="8"
      wrap="off"
      autocomplete="off"
      readonly
      .value=${lines.join('\n')}
    ></textarea>`
    void this.present()
  }
}
