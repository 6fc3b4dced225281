type Favorite = { id?: unknown } | null

const listOf = (value: unknown): Favorite[] => (Array.isArray(value) ? value : [])

const isIn = (list: Favorite[], favorite: Favorite) => list.some((other) => other?.id === favorite?.id)

/**
 * Takes what one window has added and taken away over into the stored favorites, which other windows and programs
 * change too.
 * @param before the window's own favorites until now
 */
export function mergeFavorites(stored: unknown, before: unknown, after: unknown): Favorite[] {
  const [old, now] = [listOf(before), listOf(after)]
  const kept = listOf(stored).filter((favorite) => isIn(now, favorite) || !isIn(old, favorite))
  return [...kept, ...now.filter((favorite) => !isIn(old, favorite) && !isIn(kept, favorite))]
}
