import { GeomRect } from '../utility/GeomRect'
import type { ParsedOutputOptions } from './outputOptions'

/** Where an attachment's icon lands in an exported picture: whole pixels, y down. */
export interface AttachmentPosition {
  id: string | undefined
  label: string
  top: number
  left: number
  bottom: number
  right: number
}

export type PictureSize = Pick<ParsedOutputOptions, 'width' | 'height' | 'margin' | 'trim'>

/** Maps boxes of the diagram into a picture that shows the rectangle; nothing for boxes outside it. */
export function pictureMapper(shown: GeomRect, size: PictureSize) {
  const { width = 0, height = 0, margin = 0, trim } = size
  let inner = { width: width - 2 * margin, height: height - 2 * margin }
  if (trim) inner = shrinkTo(inner, shown.Width() / shown.Height())
  const area = new GeomRect({ x: margin, y: margin, ...inner })
  const toPicture = shown.getTransformToRect(area)
  const bottom = inner.height + 2 * margin
  const clamp = (value: number, length: number) =>
    Math.min(margin + length, Math.max(margin, Math.round(value)))

  return (box: GeomRect) => {
    const placed = toPicture && box.IntersectRect(shown)?.getTransformedBoundingBox(toPicture)
    return (
      placed && {
        left: clamp(placed.left, inner.width),
        right: clamp(placed.right, inner.width),
        top: clamp(bottom - placed.top, inner.height),
        bottom: clamp(bottom - placed.bottom, inner.height),
      }
    )
  }
}

/** Takes the side that is too long back to the proportions. */
function shrinkTo({ width, height }: { width: number; height: number }, ratio: number) {
  return ratio > width / height
    ? { width, height: Math.round(width / ratio) }
    : { width: Math.round(height * ratio), height }
}
