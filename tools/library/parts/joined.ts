/** Shapes joined to each other. What comes out has curves, which users can't edit: it is for silhouettes. */
import paper from 'paper'
import { type Drawing, type Figure, figuresOf } from '../figures'
import { plain } from '../outline'

paper.setup(new paper.Size(1, 1))

const NOTHING = new paper.CompoundPath('')
const union = (paths: string[], fillRule: string) =>
  plain(
    paths
      .map((pathData): paper.PathItem => new paper.CompoundPath({ pathData, fillRule }))
      .reduce((whole, next) => whole.unite(next), NOTHING).pathData,
  )

/** Overlapping shapes as one, without the lines between them, in the style of the first. */
export function joined(...drawing: Drawing[]): Figure {
  const figures = figuresOf(drawing)
  const paths = figures.map(({ d }) => d)
  return { d: union(paths, 'evenodd'), style: figures[0].style }
}

/** Some fonts lay their letters together from strokes that overlap. */
export const withoutOverlaps = (letters: string) => union([letters], 'nonzero')
