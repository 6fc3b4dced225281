import type { AttachmentType } from '../tenum'
import type { GeomRect } from '../utility/GeomRect'

/** What the symbols do for the document. */
export interface SymbolHooks {
  /** The icon of an attachment, not in the document yet; nothing without the icons. */
  createAttachmentShape(type: AttachmentType): SVGElement | null
  /** A symbol with these drawings as its parts, not in the document yet. Without it nothing can be grouped. */
  createArticulatingShape?(parts: readonly SVGElement[], box: GeomRect): SVGElement | null
}

export const symbolHooks: SymbolHooks = {
  createAttachmentShape: () => null,
}

export function registerSymbolHooks(hooks: Partial<SymbolHooks>): void {
  Object.assign(symbolHooks, hooks)
}
