/** A list that the host keeps of the evidence in a case, or an item in one. */
export interface EvidenceRecord {
  id: number | string
  /** Absent for a list at the top. */
  parent?: number | string | null
  type?: 'List' | 'Item'
  hasChildren?: boolean
  listId?: string
  itemId?: string
  /** Stands beside the symbol. */
  code?: string
  name?: string
  desc?: string
}

export type Association = Pick<EvidenceRecord, 'id'>

/** The entries that have an id, of a list from a file or a host. */
export function readEntries<Entry extends Association>(list: unknown): Entry[] {
  if (!Array.isArray(list)) return []
  return list.filter((entry) => typeof entry?.id === 'number' || typeof entry?.id === 'string')
}

/** The associations that the host knows, and the label that names them. */
export function knownEvidence(entries: readonly Association[], records: readonly EvidenceRecord[]) {
  const known = entries.flatMap(({ id }) => records.find((record) => record.id === id) ?? [])
  const label = known.reduce((text, { code }) => `${text}${text && ','}${code ?? ''}`, '')
  return { kept: known.map(({ id }): Association => ({ id })), label }
}
