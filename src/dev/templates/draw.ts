import { storedText } from '../../kavri/diagram/drawing.testing'
import { drawStreets, joinAll } from '../../kavri/diagram/streets/layouts.testing'
import { startEditor } from '../../kavri/editor/host.testing'
import { kavri } from '../../kavri/kavri'
import { agentOf } from '../../kavri/shape/agents'
import type { WithCore } from '../../kavri/shape/mixins/_MixinCore'
import { createCrosswalkShape } from '../../kavri/shape/road/crosswalk/create'
import { createParkingStallsShape } from '../../kavri/shape/road/parkingStalls/create'
import type { Street } from '../../kavri/shape/road/street'
import { layerName, type StripePattern } from '../../kavri/tenum'
import { GeomPoint } from '../../kavri/utility/GeomPoint'
import { builtInTemplates } from './builtIn'

/** Draws each built-in template in an editor of its own; answers what their files are to hold. */
export function drawTemplates() {
  return builtInTemplates.map(({ streets, centreLines = [], crosswalks = [], stalls = [], ...record }) => {
    startEditor({ userSettings: { uom: 'feetAndInches' } })
    kavri.diagramManager.setActiveLayer(layerName.base)
    const drawn = drawStreets(...streets)
    for (const [index, pattern] of centreLines.entries()) setCentreLine(drawn[index], pattern)
    joinAll()
    for (const line of crosswalks) add(createCrosswalkShape, line)
    for (const line of stalls) add(createParkingStallsShape, line)
    const templateId = record.name.toLowerCase().replace(/\W+/g, '-')
    return { templateId, ...record, templateSvg: storedText() }
  })
}

function add(create: typeof createCrosswalkShape, feet: number[]): void {
  const [x1, y1, x2, y2] = feet.map((value) => 12 * value)
  const shape = create(new GeomPoint(x1, y1), new GeomPoint(x2, y2))
  kavri.transactor.shapeAddOrdered(shape)
  agentOf<WithCore>(shape).refreshNonCoreElements()
}

function setCentreLine(street: Street, pattern: StripePattern): void {
  const stripes = street.getStripes()
  street.setStripePatternByKey(pattern, stripes[Math.floor((stripes.length - 1) / 2)].key)
}
