import { nls } from '../nls'
import { isNumeric } from '../utility/Utility/values'
import type { VehicleDataRow } from '../utility/vehicleData'

export type DataRow = VehicleDataRow

/** Of what the user types, in characters. */
export const MAX_VALUE_LENGTH = 30

/** As hosts write it. */
export type GivenRow = Omit<DataRow, 'id'> & { id?: number | string }

export function defaultRows(): DataRow[] {
  const shown = { Type: false, Year: true, Make: true, Model: true, Color: false }
  return Object.entries(shown).map(([name, show], id) => ({ name, value: '', show, id }))
}

/** The rows of a file or of a host. Those without a name are left out, and each gets an id of its own. */
export function readRows(list: unknown): DataRow[] {
  const rows: Record<string, unknown>[] = Array.isArray(list)
    ? list.filter((row) => typeof row?.name === 'string')
    : []
  const ids = rows.map(({ id }) => (isNumeric(id) ? Number(id) : undefined))
  let last = ids.reduce((most: number, id) => Math.max(most, id ?? -1), -1)
  const taken = new Set<number | undefined>([undefined])
  return rows.map(({ name, value, show }, i) => {
    const id = taken.has(ids[i]) ? ++last : ids[i]
    taken.add(id)
    const isText = typeof value === 'string' || typeof value === 'number'
    return { name: String(name), value: isText ? String(value) : '', show: show === true, id }
  })
}

export const isVIN = ({ name }: DataRow): boolean => name.toLowerCase() === 'vin'

const LABELS = new Map([
  ['type', nls.core.vehicleType],
  ['make', nls.core.vehicleMake],
  ['model', nls.core.vehicleModel],
  ['year', nls.core.vehicleYear],
  ['color', nls.core.vehicleColor],
])

/** What the user reads for the name of a row. */
export function rowLabel({ name }: DataRow): string {
  return LABELS.get(name.toLowerCase()) ?? name
}

export function tableRows(rows: readonly DataRow[]): DataRow[] {
  return rows.filter(({ show, value }) => show && value)
}

/** The shown values as a label. */
export function dataText(rows: readonly DataRow[]): string {
  const values = rows.filter(({ show }) => show).map(({ value }) => value)
  return values.join(' ').replace(/ +$/, '')
}

/** What a vehicle-identification number tells, as the decoder writes it. */
export interface DecodedVariable {
  Variable: string
  Value: string | number | null
}

/** New rows stay hidden. What the decoder doesn't know changes nothing. */
export function mergeDecoded(rows: readonly DataRow[], decoded: readonly DecodedVariable[]): DataRow[] {
  const merged = rows.map((row) => ({ ...row }))
  for (const { Variable, Value } of decoded) {
    const value = String(Value ?? '')
    if (!value) continue
    const row = merged.find(({ name }) => name.toLowerCase() === Variable.toLowerCase())
    if (row) row.value = value
    else merged.push({ name: Variable, value, show: false })
  }
  return merged
}
