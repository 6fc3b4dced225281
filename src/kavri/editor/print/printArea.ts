import { kavri } from '../../kavri'
import type { Size } from '../../pane/print/pageLayout'
import { GeomRect } from '../../utility/GeomRect'
import { type OutputOptions, PRINT_RESOLUTION } from './storedForPrint'

/** Texts of their usual size, and how small they may get where the paper is full. */
const TEXT_SIZES = [1, 0.95, 0.9, 0.85, 0.8, 0.75, 0.7, 0.65, 0.6, 0.55, 0.5, 0.45, 0.4]
/** Pixels around what is drawn: lines have a width. */
const EDGE = 1

/**
 * What to print at a scale. The pages were counted for texts that grow and shrink with the drawing; on paper
 * they have a size of their own, and may reach further. The area goes with them as far as these pages have
 * room, and where they have none, the texts are smaller. A part of the diagram has an area of its own.
 */
export function choosePrintArea(
  output: OutputOptions,
  scaleFactor: number,
  roomFor: (drawing: Size) => Size,
): OutputOptions {
  const { diagramManager } = kavri
  const pixelsPerInch = scaleFactor * PRINT_RESOLUTION
  const toPixels = (length = 0) => Math.max(1, Math.round(length * pixelsPerInch))
  const sizeOf = (rect?: GeomRect) => ({ width: toPixels(rect?.Width()), height: toPixels(rect?.Height()) })
  const counted = diagramManager.getDiagramOutputBBox(output)
  if (!counted || !(counted.Width() > 0 && counted.Height() > 0) || diagramManager.showsPart(output))
    return sizeOf(counted)

  const room = roomFor({ width: counted.Width(), height: counted.Height() })
  const options = (area: GeomRect, textSize: number) => ({
    ...sizeOf(area),
    zoomTo: { left: area.left, top: area.top, width: area.Width(), height: area.Height() },
    resolutionPixels: textSize * PRINT_RESOLUTION,
  })
  for (const textSize of TEXT_SIZES) {
    const resolutionPixels = textSize * PRINT_RESOLUTION
    const drawn = diagramManager.getDrawnBBox({ ...output, resolutionPixels }, 1 / pixelsPerInch)
    const area = drawn && reach(counted, drawn.InflateRect(EDGE / pixelsPerInch, EDGE / pixelsPerInch), room)
    if (area) return options(area, textSize)
  }
  return options(counted, TEXT_SIZES.at(-1)!)
}

/** The area with all that is drawn, in the room that there is; nothing when that is too much. */
function reach(area: GeomRect, drawn: GeomRect, room: Size): GeomRect | undefined {
  const across = stretch([area.left, area.right], [drawn.left, drawn.right], room.width)
  const up = stretch([area.bottom, area.top], [drawn.bottom, drawn.top], room.height)
  return across && up && new GeomRect({ x: across[0], y: up[0] }, { x: across[1], y: up[1] })
}

type Extent = readonly [from: number, to: number]

/** What is too long gives up some of its border. */
function stretch([from, to]: Extent, [first, last]: Extent, room: number): Extent | undefined {
  if (last - first > room) return undefined
  const length = Math.min(room, Math.max(to, last) - Math.min(from, first))
  const start = Math.max(Math.min(from, first), last - length)
  return [start, start + length]
}
