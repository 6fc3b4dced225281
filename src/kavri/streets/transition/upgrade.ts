import { stripesOf } from '../components'
import type { StreetComponent } from '../records'

/** Older documents don't say where the inner stripes end beside the areas: as far off as they end now. */
export function withSetbacks(components: readonly StreetComponent[], offset: number): StreetComponent[] {
  const setbacks = () =>
    stripesOf(components)
      .slice(1, -1)
      .map(({ key }) => ({ offset, key }))
  return components.map((record) => {
    if (record.__serializedType !== 'isectarea') return record
    const { edgeStart, edgeStop } = record
    return {
      ...record,
      ...(edgeStart && { stripeSetbacksStart: setbacks() }),
      ...(edgeStop && { stripeSetbacksStop: setbacks() }),
    }
  })
}
