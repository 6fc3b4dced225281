import type { AttachmentType } from '../tenum'

/** What the symbols do for the document. */
export interface SymbolHooks {
  /** The icon of an attachment, not in the document yet; nothing without the icons. */
  createAttachmentShape(type: AttachmentType): SVGElement | null
}

export const symbolHooks: SymbolHooks = {
  createAttachmentShape: () => null,
}

export function registerSymbolHooks(hooks: Partial<SymbolHooks>): void {
  Object.assign(symbolHooks, hooks)
}
