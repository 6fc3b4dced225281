import { html, render } from 'lit-html'
import { i18n } from '../../utility/i18n'
import { type Editor, isIncomplete } from '../editorApi'

export type TemplateEditor = Pick<
  Editor,
  | 'on'
  | 'show'
  | 'hide'
  | 'load'
  | 'store'
  | 'eraseDiagram'
  | 'isDiagramDirty'
  | 'isAtWork'
  | 'getFileRecord'
  | 'getRevision'
  | 'keepsOpenRows'
>

/** The one who has opened the dialog. */
export interface Opener {
  onUpdate(diagram: string, location: unknown): void
  onError(message: string, error: unknown): void
  onClose(): void
}

/** A whole editor over the list, for the diagram of one template at a time. */
export class EditorDialog {
  readonly domNode = Object.assign(document.createElement('div'), { id: 'editor-dialog', hidden: true })
  private editor: TemplateEditor | undefined
  private opener: Opener | undefined
  /** Escape belongs to the editor meanwhile. */
  private isDrawing = false

  /** @param createEditor is called once, when the dialog is first shown */
  constructor(private readonly createEditor: (elementId: string) => TemplateEditor) {
    this.domNode.setAttribute('role', 'dialog')
    this.domNode.ariaLabel = i18n('Edit template')
    this.domNode.addEventListener('keydown', ({ key, defaultPrevented }) => {
      if (key === 'Escape' && !defaultPrevented && !this.isDrawing && !this.hasChanges) this.close()
    })
    render(
      html`<div class="editorFrame">
          <div id="editor-node" tabindex="-1"><div id="editor-load-progress-indicator" class="loading"></div></div>
        </div>
        <div class="shell">
          <div class="buttons">
            <button type="button" @click=${() => this.close()}>${i18n('Cancel')}</button>
            <button type="button" class="default" @click=${() => this.update()}>${i18n('Update')}</button>
          </div>
        </div>`,
      this.domNode,
    )
  }

  get isOpen(): boolean {
    return this.opener !== undefined
  }

  get hasChanges(): boolean {
    return this.isOpen && this.editor?.isDiagramDirty() === true
  }

  /** Grows with every change of the diagram. */
  get revision(): number {
    return this.isOpen && this.editor ? this.editor.getRevision() : 0
  }

  isIncomplete(isLeaving?: boolean): boolean {
    return this.isOpen && this.editor !== undefined && isIncomplete(this.editor, isLeaving)
  }

  /**
   * What its user has drawn so far. The page stands still meanwhile.
   * @param isLeaving he leaves what is still being drawn, instead of going on with it
   */
  look(isLeaving = false): { diagram: string; location: unknown } | undefined {
    let drawn: ReturnType<EditorDialog['look']>
    const take = (diagram: string, info?: Record<string, unknown>) =>
      void (drawn = { diagram, location: info?.['location'] })
    // Without a new picture of the map there is nothing to wait for.
    if (this.hasChanges)
      this.editor!.store({ keepMap: true, keepDrawing: !isLeaving }, take, () => true, true)
    return drawn
  }

  /** @param diagram empty for a template that has none yet */
  open(diagram: string, opener: Opener): void {
    this.opener = opener
    this.domNode.hidden = false
    const fail = (error: unknown) => {
      this.close()
      opener.onError(i18n('Diagram load failed.'), error)
      return true
    }
    try {
      this.editor ??= this.start()
      this.editor.show()
      this.domNode.querySelector<HTMLElement>('#editor-node')!.focus()
      if (diagram) this.editor.load(diagram, () => {}, fail)
    } catch (error) {
      fail(error)
    }
  }

  private start(): TemplateEditor {
    const editor = this.createEditor('editor-node')
    const follow = (isDrawing: boolean) => (command: string) => {
      if (command.startsWith('draw')) this.isDrawing = isDrawing
    }
    editor.on('commandBegin', follow(true))
    editor.on('commandEnd', follow(false))
    this.domNode.querySelector<HTMLElement>('#editor-load-progress-indicator')!.hidden = true
    return editor
  }

  /** When the diagram can't be stored, the dialog stays with it. */
  private update(): void {
    if (this.editor!.keepsOpenRows(() => this.update())) return
    const opener = this.opener!
    const take = (diagram = '', info?: Record<string, unknown>) => {
      if (this.opener !== opener) return
      opener.onUpdate(diagram, info?.['location'])
      this.close()
    }
    this.editor!.store({}, take, (error) => {
      opener.onError(i18n('Diagram store failed.'), error)
      return true
    })
  }

  private close(): void {
    const { opener, editor } = this
    editor?.eraseDiagram()
    editor?.hide()
    this.domNode.hidden = true
    this.opener = undefined
    opener?.onClose()
  }
}
