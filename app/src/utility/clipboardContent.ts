import type { Size } from '../runtime/clipboard'

/** Document version of the engine's shapes in an HTML text; nothing when it holds none. */
export function shapesVersion(html: string): number | undefined {
  for (const [fromTagOn] of html.matchAll(/<svg .*/gi)) {
    const found = /clipboard-diagram-version=(?:"(\d+)"|'(\d+)')/i.exec(fromTagOn)
    if (found) return Number(found[1] ?? found[2])
  }
  return undefined
}

/** The shapes alone: other programs and systems may have put a page around them. */
export function shapesOf(html: string): string {
  const end = '</svg>'
  return html.slice(html.search(/<svg /i), html.toLowerCase().lastIndexOf(end) + end.length)
}

/** The size in which a picture has no more pixels than allowed; 0 or nothing allows any. */
export function fitImage({ width, height }: Size, maxPixels: number | undefined): Size {
  if (!maxPixels || !(maxPixels > 0) || width * height <= maxPixels) return { width, height }
  const factor = Math.sqrt(maxPixels / (width * height))
  if (width > height) {
    const newWidth = Math.max(1, Math.floor(width * factor))
    return { width: newWidth, height: Math.max(1, Math.round((newWidth * height) / width)) }
  }
  const newHeight = Math.max(1, Math.floor(height * factor))
  return { width: Math.max(1, Math.round((newHeight * width) / height)), height: newHeight }
}
