import { nls } from '../../nls'
import type { Association, EvidenceRecord } from '../../symbols/evidence'
import { GridSelector } from './GridSelector'

/** The host's lists of evidence; the ticked items are tied to the symbol, in the order of the ticks. */
export class EvidenceTree extends GridSelector<Association[], EvidenceRecord> {
  private records: readonly EvidenceRecord[] | undefined
  private readonly children = new Map<EvidenceRecord['parent'], EvidenceRecord[]>()

  constructor() {
    super()
    const labels = nls.nlsEvidenceTree
    this.addGrid({
      className: 'kavriEvidenceTree',
      columns: [
        { field: 'listId', label: labels.listId, width: 18 },
        {
          field: 'selected',
          width: '28px',
          editor: { kind: 'check' },
          editable: ({ type, hasChildren }) => type === 'Item' && !hasChildren,
          value: ({ id }) => this.value?.some((entry) => entry.id === id) ?? false,
        },
        { field: 'itemId', label: labels.itemId, width: 12 },
        { field: 'code', label: labels.code, width: 12 },
        { field: 'name', label: labels.name, width: 40 },
        { field: 'desc', label: labels.desc, width: 80 },
      ],
      rowClass: ({ type }) => (type === 'List' ? 'kvr-evidence-list' : undefined),
      childrenOf: ({ id, parent, hasChildren }) =>
        hasChildren || (parent ?? undefined) === undefined ? (this.children.get(id) ?? []) : undefined,
      onChange: ({ id }, _, isTicked) => {
        const others = (this.value ?? []).filter((entry) => entry.id !== id)
        this.value = isTicked ? [...others, { id }] : others
      },
    })
  }

  /** An only list is open. */
  setEvidenceLists(records: readonly EvidenceRecord[]): void {
    if (records === this.records) return
    this.records = records
    // With an id that came twice, a list could lie in itself.
    const distinct = new Map(records.map((record) => [record.id, record]))
    this.children.clear()
    for (const record of distinct.values()) {
      const parent = record.parent ?? undefined
      if (!this.children.has(parent)) this.children.set(parent, [])
      this.children.get(parent)!.push(record)
    }
    const lists = this.children.get(undefined) ?? []
    this.grid.rows = lists
    if (lists.length === 1) this.grid.expand(lists[0].id)
  }

  protected show(): void {
    this.grid.refresh()
  }
}
