import { kavri } from '../../kavri'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { asDrawingLayer } from '../layers'
import { LayerNet } from './LayerNet'

function describe(net: LayerNet): string[] {
  const asText = (_: string, value: unknown) =>
    value instanceof GeomPolyArc ? value.getSvgPathData() : value
  return net
    .readNets()
    .flatMap(({ streets, curbReturns, nextKey }) => [...streets, ...curbReturns, nextKey])
    .map((one) => JSON.stringify(one, asText))
}

/** For tests: the first record in which a layer's kept net differs from one that is read afresh. */
export function staleRecord(): string | undefined {
  for (const shape of kavri.diagramManager.viewport.children) {
    const layer = asDrawingLayer(shape)
    if (!layer) continue
    const fresh = new LayerNet(layer.node)
    const [kept, read] = [describe(layer.streetNet), describe(fresh)]
    fresh.dispose()
    const at = read.findIndex((record, i) => record !== kept[i])
    if (at >= 0) return `kept ${kept[at]}\nread ${read[at]}`
  }
  return undefined
}
