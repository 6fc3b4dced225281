import { kavri } from './engine'
import { asView } from './roles'

/** The size that new texts have in the active view; nothing when no view is active. */
export function getViewFontSize(): number | undefined {
  return asView(kavri.diagramManager.findActiveView())?.computeDefaultFontSize()
}

/** Inches, where neither a view nor the diagram gives a size. */
const DEFAULT_NUMBER_SIZE = 8

/** Text size and line width with which a shape that numbers itself begins. */
export function getNumberAppearance(): { textSize: number; lineWidth: number } {
  const textSize = getViewFontSize() ?? kavri.diagramManager.getDefaultTextSize() ?? DEFAULT_NUMBER_SIZE
  return { textSize, lineWidth: textSize / 20 }
}

/** The first text of a diagram chooses the size of those to come; texts that are sized for the screen mustn't. */
export function keepingTextSize(write: () => void): void {
  const hadSize = kavri.diagramManager.getDefaultTextSize() !== undefined
  write()
  if (!hadSize) kavri.diagramManager.restoreTextSize(null)
}
