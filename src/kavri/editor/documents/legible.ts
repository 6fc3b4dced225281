import { OUTPUT_TEXT_POINTS } from '../../shape/structure/building'
import { agentName, layerName, role } from '../../tenum'
import { parseSvg } from '../../utility/parseSvg'
import { serializeSvg } from '../../utility/UtilitySvg'
import { type Frame, readFrame } from '../print/frame'
import { ATTRIBUTION } from './printedTexts'
import { keepNumbersWhole } from './wholeNumbers'

/** Points and pixels of the smallest letters that can be read on paper, and in a picture, which can be enlarged. */
const [LEAST_POINTS, LEAST_PIXELS] = [4, 9]

/**
 * Prepares a stored drawing for a reader, who can't zoom or move it: what the pages show of its texts is whole,
 * and nothing covers the source of the map. Answers whether that has changed the drawing.
 */
export async function makeLegible(
  drawing: SVGElement,
  pages: readonly Frame[],
  isPart: boolean,
  leastPoints = LEAST_POINTS,
): Promise<boolean> {
  const isRaised = raiseAttribution(drawing)
  const leastSize = Math.min(1, leastPoints / OUTPUT_TEXT_POINTS)
  return (await keepNumbersWhole(drawing, pages, isPart, leastSize)) || isRaised
}

/** A text that may lie on something: the source of the map, the length of a wall, the number of a point. */
const CONCERNED = new RegExp(
  `${role.attributionText}|${layerName.topmost}|${agentName.measurementLayer}.*<text`,
  's',
)

/** The same for a picture. That of a whole diagram has room for all texts. */
export async function toLegible(text: string, isPart: boolean, pxPerPt: number): Promise<string> {
  const isConcerned = isPart || CONCERNED.test(text)
  const drawing = isConcerned ? parseSvg(text) : null
  const makePicture = (whole: SVGElement) =>
    makeLegible(whole, [readFrame(whole)], isPart, LEAST_PIXELS / pxPerPt)
  return drawing && (await makePicture(drawing)) ? serializeSvg(drawing) : text
}

/** Streets and buildings lie above the map, and on the screen above this line, too. */
function raiseAttribution(drawing: SVGElement): boolean {
  const line = drawing.querySelector(ATTRIBUTION)
  line?.parentElement?.parentElement?.append(line)
  line?.removeAttribute('opacity')
  return line !== null
}
