import { kavri } from '../kavri'
import { offsetPosition } from '../mapping/UtilityGis'
import { agentOf } from '../shape/agents'
import { createImage } from '../shape/basic/image/create'
import { pictureIn } from '../shape/basic/image/role'
import { kvrMeta } from '../tenum'
import { oneMeter } from '../utility/Measurement'
import type { GeoPosition } from './MapLayer'
import type { Chance } from './randomEdits.testing'
import { record } from './record.testing'
import { lookAround } from './steady.testing'

const PIXEL = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA='

/** Of 100 by 50 m near the middle of the diagram; its rows run in any direction, as those of other grids do. */
function layPicture(chance: Chance): void {
  const location = kavri.diagramManager.getMapLayer().getLocation()
  if (!location) {
    kavri.transactor.setLocation({ latitude: chance.around(0, 60), longitude: 8 })
    return
  }
  const [width, height] = [100, 50]
  const rows = chance.around(0, 0.1)
  const { latitude, longitude } = offsetPosition(
    location.latitude,
    location.longitude,
    chance.around(0, 40),
    chance.around(0, 40),
  )
  /** Of a point so many metres to the right of the middle and above it. */
  const at = (right: number, up: number): GeoPosition =>
    offsetPosition(
      latitude,
      longitude,
      up * Math.cos(rows) + right * Math.sin(rows),
      right * Math.cos(rows) - up * Math.sin(rows),
    )
  const shape = createImage(PIXEL, 400, 200)
  const picture = pictureIn(agentOf(shape))!
  picture.setMetadata(kvrMeta.scaleInfo, {
    xScale: 0.25,
    yScale: 0.25,
    realWidth: width * oneMeter,
    realHeight: height * oneMeter,
  })
  picture.setMetadata(kvrMeta.locationInfo, {
    latitude,
    longitude,
    zeroLocation: at(-width / 2, height / 2),
    oppositeLocation: at(width / 2, height / 2),
  })
  kavri.transactor.shapeAddOrdered(shape)
}

/** An edit of a picture that is selected for it. */
const onPicture =
  (edit: (shape: SVGElement, chance: Chance) => void) =>
  (chance: Chance): void => {
    const shape = chance.of(
      Array.from(kavri.diagramManager.getActiveLayer()!.children).filter(
        (one): one is SVGElement => one.querySelector(':scope > [kvr-agent=image]') !== null,
      ),
    )
    if (!shape) return
    kavri.diagramManager.shapesUnselectAll()
    kavri.diagramManager.shapeSelectById(shape.id)
    edit(shape, chance)
  }

/** For tests: what users do with aerial pictures. */
export const aerialEdits: Readonly<Record<string, (chance: Chance) => void>> = {
  'lay an aerial picture': layPicture,
  'crop a picture': onPicture((shape, chance) => {
    pictureIn(agentOf(shape))!.activateCropMode()
    // The user rests meanwhile.
    const changes = lookAround()
    if (changes.length) throw new Error(changes.join('\n'))
    const agent = agentOf(shape)
    const side = agent.getBoundingBox()!.Width()
    record(shape, () => {
      const handles = agent.getDragHandleDefs()
      // One that is small on the screen has none.
      if (handles.length === 0) return
      const handle = chance.of(handles)
      const [dx, dy] = [chance.around(0, side / 2), chance.around(0, side / 2)]
      agent.dragHandle(agent.getPosition(), handle, dx, dy, { bFinal: true })
    })
    kavri.diagramManager.shapesUnselectAll()
  }),
  'align a picture to the map': onPicture(() => kavri.transactor.selectedShapeAlignToMap()),
  'align the map to a picture': onPicture(() => kavri.transactor.alignMapToSelectedShape()),
}
