import { html, nothing, render } from 'lit-html'
import { ComputeService } from '../../service/ComputeService'
import { Widget } from '../../ui'
import { parseSvg } from '../../utility/parseSvg'
import { thumbnailOf } from '../../utility/parseSvg/thumbnail'
import { diagramHasMap, serializeSvg } from '../../utility/UtilitySvg'

const PER_ROW = 5
const ROWS_AT_ONCE = 4
/** Later rows get their cells only with their thumbnails: a thousand names take long to lay out. */
const ROWS_WITH_CELLS = 12

/** What the browser reads of a template in a list. */
export interface ListedTemplate {
  templateId: string
  name?: string
  description?: string
}

/** A template whose diagram has arrived. */
export interface LoadedTemplate extends ListedTemplate {
  diagramText: string
  /** The address of its picture. As a picture, its ids can't collide with those of the drawing. */
  picture: string
  /** Width by height. */
  aspect: number
  hasMap: boolean
}

export interface TemplateTableOptions {
  /** The element in which the table scrolls. */
  container: HTMLElement
  onLoad(template: LoadedTemplate): void
  onChoose(template: LoadedTemplate): void
  onApply(): void
  /** @returns whether the failure has been dealt with */
  onFailure(templateId: string, error: Error): boolean
}

/** The thumbnails of one list. Those of a row are fetched when it first comes into view. */
export class TemplateTable extends Widget {
  declare readonly domNode: HTMLTableElement
  private readonly rows: ListedTemplate[][] = []

  constructor(
    templates: readonly ListedTemplate[],
    private readonly options: TemplateTableOptions,
  ) {
    super({ id: 'kvr-template-mgr-table', className: 'kavriTemplateTable' }, document.createElement('table'))
    for (let first = 0; first < templates.length; first += PER_ROW)
      this.rows.push(templates.slice(first, first + PER_ROW))
    const body = this.domNode.createTBody()
    for (const [index, row] of this.rows.entries())
      render(index < ROWS_WITH_CELLS ? row.map(cell) : nothing, body.insertRow())
    this.placeAt(options.container)
  }

  override startup(): void {
    const watcher = new IntersectionObserver(
      (changes) => {
        for (const { target } of changes.filter(({ isIntersecting }) => isIntersecting)) {
          watcher.unobserve(target)
          this.populate(target as HTMLTableRowElement)
        }
      },
      { root: this.options.container },
    )
    this.own({ remove: () => watcher.disconnect() })
    for (const row of this.domNode.rows) {
      if (row.rowIndex < ROWS_AT_ONCE) this.populate(row)
      else watcher.observe(row)
    }
  }

  /** The template itself, then those after and before it in its row. */
  idsAround(templateId: string): string[] {
    const ids = this.rows[this.rowIndexOf(templateId)]?.map((each) => each.templateId) ?? []
    const at = ids.indexOf(templateId)
    return [templateId, ids[at + 1], ids[at - 1]].filter((id) => id !== undefined)
  }

  mark(templateId: string | undefined): void {
    const selected = 'kavriTemplateContainerSelected'
    this.domNode.querySelector(`.${selected}`)?.classList.remove(selected)
    if (templateId !== undefined) this.part('kvr-thumbnail-', templateId).classList.add(selected)
  }

  /** Scrolls nothing but the list: the editor around it must stay where it is. */
  reveal(templateId: string): void {
    const { container } = this.options
    const row = this.domNode.rows[this.rowIndexOf(templateId)].getBoundingClientRect()
    const { top, bottom } = container.getBoundingClientRect()
    container.scrollTop += Math.min(row.top - top, Math.max(0, row.bottom - bottom))
  }

  private rowIndexOf(templateId: string): number {
    return this.rows.findIndex((row) => row.some((each) => each.templateId === templateId))
  }

  private part(prefix: string, templateId: string): HTMLElement {
    return document.getElementById(prefix + templateId)!
  }

  private populate(node: HTMLTableRowElement): void {
    const row = this.rows[node.rowIndex]
    render(row.map(cell), node)
    for (const listed of row) {
      const { templateId } = listed
      this.part('kvr-thumb-spinner-', templateId).hidden = false
      ComputeService.getTemplate(
        templateId,
        (text) => this.destroyed || !text || this.fill(templateId, load(listed, text)),
        (error) => this.destroyed || this.options.onFailure(templateId, error) || this.fill(templateId),
      )
    }
  }

  /** Without a template the cell shows that it failed. */
  private fill(templateId: string, template?: LoadedTemplate): void {
    this.part('kvr-thumb-spinner-', templateId).hidden = true
    this.part('kvr-thumb-error-', templateId).hidden = template !== undefined
    if (!template) return
    const { onChoose, onApply, onLoad } = this.options
    render(
      html`<button
        type="button"
        form=""
        id="kvr-thumb-button-${templateId}"
        @click=${() => onChoose(template)}
        @dblclick=${onApply}
      >
        <img src=${template.picture} alt="" draggable="false" />
      </button>`,
      this.part('kvr-thumbnail-', templateId).firstElementChild as HTMLElement,
    )
    onLoad(template)
  }
}

const cell = ({ templateId, name, description }: ListedTemplate) =>
  html`<td>
    <div class="kavriTemplateContainer">
      <div id="kvr-template-overlay-${templateId}" class="kavriTemplateOverlay">
        <div id="kvr-thumb-spinner-${templateId}" class="kvr-spinner-div" hidden></div>
        <div id="kvr-thumb-error-${templateId}" class="kvr-error-icon-div" hidden></div>
      </div>
      <div
        id="kvr-thumbnail-${templateId}"
        class="kavriTemplateItem"
        data-kvr-template-id=${templateId}
        data-kvr-template-desc=${description ?? ''}
      ><span></span></div>
    </div>
    <label class="kavriTemplateLabel" dir="auto" for="kvr-thumb-button-${templateId}">${name ?? ''}</label>
  </td>`

function load(listed: ListedTemplate, text: string): LoadedTemplate | undefined {
  const root = parseSvg(text)
  if (!(root instanceof SVGSVGElement)) return undefined
  for (const name of ['width', 'height', 'transform']) root.removeAttribute(name)
  const diagramText = serializeSvg(root)
  const { width, height } = root.viewBox.baseVal
  const picture = thumbnailOf(root)
  return { ...listed, diagramText, picture, aspect: width / height || 1, hasMap: diagramHasMap(root) }
}
