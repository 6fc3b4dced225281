/** How a drawing lies in a picture; all lengths in pixels. */
export interface PictureLayout {
  width: number
  height: number
  /** Where the drawing goes, and how large it is there. */
  content: { x: number; y: number; width: number; height: number }
}

interface PictureSize {
  width: number
  height: number
  margin?: number
  /** Cuts the picture down to the drawing's own proportions. */
  trim?: boolean
}

/** Fits the drawing between the margins and centres it. */
export function layOutPicture(
  { width, height, margin = 0, trim = false }: PictureSize,
  drawing: { width: number; height: number },
): PictureLayout {
  const room = { width: width - 2 * margin, height: height - 2 * margin }
  // An empty area has no proportions of its own.
  const aspect =
    drawing.width > 0 && drawing.height > 0 ? drawing.width / drawing.height : room.width / room.height
  const isWide = aspect > room.width / room.height
  const content = isWide
    ? { width: room.width, height: Math.max(1, Math.round(room.width / aspect)) }
    : { width: Math.max(1, Math.round(room.height * aspect)), height: room.height }
  if (trim) {
    const trimmed = { width: content.width + 2 * margin, height: content.height + 2 * margin }
    return { ...trimmed, content: { x: margin, y: margin, ...content } }
  }
  const x = margin + Math.round((room.width - content.width) / 2)
  const y = margin + Math.round((room.height - content.height) / 2)
  return { width, height, content: { x, y, ...content } }
}
