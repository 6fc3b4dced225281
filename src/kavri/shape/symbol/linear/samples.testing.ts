/*
 * Builds small linear symbol documents as text and adds them to the drawing. Wrappers are put
 * together as strings and set into a document with a straight axis of 100 inches, which addLinear
 * then swaps for the axis it is given.
 */
import { kavri } from '../../../kavri'
import { readPolyArc } from '../../../utility/GeomPath'
import { symbolTextToSvgShape } from '../../../utility/UtilitySvg'
import { createLinearSymbolWithAxis } from './create'

/**
 * Metadata names carry a leading letter that readers leave out: nextentPos is read as extentPos.
 */
export const wrapper = (role: string, values: string, content: string) =>
  `<g kvr-role="${role}Wrapper"><metadata ${values}/>${content}</g>`

export const rail = (offset: number, isEdge = false) =>
  wrapper(
    'shadow',
    `nnormalOffset="${offset}" bfillBoundary="${isEdge}"`,
    '<path kvr-agent="polyArc" d="M0,0L1,0" fill="none" stroke-width="2"/>',
  )

/**
 * Its position is arbitrary, since copies are placed by their centre.
 */
export const POST = '<rect x="40" y="40" width="2" height="4" fill="#333333"/>'

export const linearDocument = (
  wrappers: string,
  values = 'nversion="3" nwidth="8" nextentPos="6" nextentNeg="2"',
) =>
  `<svg xmlns="http://www.w3.org/2000/svg"><g kvr-agent="layer"><metadata slayer="symbol"/>
  <g kvr-agent="symbolLinear"><metadata ${values}/><path kvr-role="core" kvr-agent="polyArc" d="M0,0L100,0"
  fill="none"/><g kvr-role="symbolSource" display="none">${wrappers}</g></g></g></svg>`

/** A rail 2 inches to the right of the axis, and posts of 2 by 4 inches whose middle is 4 to its left. */
export const guardrail = (spacing = 10) =>
  linearDocument(rail(-2) + wrapper('multiFig', `nnormalOffset="4" nrepeatOffset="${spacing}"`, POST))

/**
 * Its box is 6 wide and 4 high, which the tests count on.
 */
const CONE = '<g kvr-agent="cluster"><g kvr-role="core"><path d="M0,0L6,0L0,4Z"/></g></g>'

export const cones = (values: string) => linearDocument(wrapper('multiShape', values, CONE))

export function addLinear(document: string, pathData = 'M0,0L100,0'): SVGElement {
  const shape = createLinearSymbolWithAxis(readPolyArc(pathData), symbolTextToSvgShape(document))!
  // The parts are laid only when the shape is added, so a test can't measure it earlier.
  kavri.transactor.shapeAddOrdered(shape)
  return shape
}

export const linearSamples = {
  guardrail: () => addLinear(guardrail(), 'M10,20L110,20A80,80 0 0 1 190,100'),
  sidewalk: () => addLinear(linearDocument(rail(6, true) + rail(-2, true)), 'M10,20L150,90'),
  'row of cones': () => addLinear(cones('nrepeatOffset="40" nnormalOffset="3"'), 'M10,20L150,90'),
}
