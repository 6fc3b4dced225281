import { role } from '../../../tenum'
import type { WithCore } from '../../mixins/_MixinCore'
import { finder } from '../../roles'
import type { ShapeAgent } from '../../types'
import type { Picture } from '.'

export const asPicture = finder<Picture>('applyOriginalScale')

const asHolder = finder<WithCore>('refreshNonCoreElements')

/** The picture that a shape has as its core. */
export const pictureIn = (shape: ShapeAgent) => asPicture(shape.getComponent(role.core))

/** Changes that picture; the shape's label and marks follow. */
export function changePicture(shape: ShapeAgent, change: (picture: Picture) => void): void {
  const picture = pictureIn(shape)
  if (picture) change(picture)
  asHolder(shape.node)?.refreshNonCoreElements()
}
