import type { WallQuestion } from '../shape/structure/building/drawing'
import '../utility/config'

/**
 * What the document asks of the editor around it. The editor's start-up replaces the members that it
 * offers; those here serve a document without an editor, as in tests and image export.
 */
export interface DiagramHost {
  /** Properties of the selection, opened at a page; `onComplete` runs when they close. */
  shapePropertyDialog: { show(page?: string, onComplete?: () => void): void; hide(): void }
  /** The button that floats beside the selection. */
  actionButton: { show(): void; hide(): void }
  /** Whether the pointer selects: nobody draws, drags or pans. */
  isReady(): boolean
  /**
   * For what arrives late: runs it at once, or when the stroke or drawing that is under way has ended. `ends` names the
   * drawings that are completed for it between two strokes: those of which something is finished, or any, for whoever
   * has covered the editor.
   */
  whenFree(run: () => void, ends?: 'finished' | 'any'): void
  canPaste(): boolean
  canCutCopy(): boolean
  /** Runs a command of the command table. */
  executeCommand(id: string, ...args: unknown[]): void
  /** Asks for the length of each wall of a measured structure. */
  wallLengthDialog: { show(question: WallQuestion): void; hide(): void; isOpen(): boolean }
  /** Whether structures that lie elsewhere may be moved to their own layer. */
  askToMoveStructures(onAnswer: (isAgreed: boolean) => void): void
  /** Lets the user rename the view. */
  askForViewName(view: SVGElement, onClosed: () => void): void
}

export const plainHost: DiagramHost = {
  shapePropertyDialog: { show() {}, hide() {} },
  actionButton: { show() {}, hide() {} },
  isReady: () => true,
  whenFree: (run) => run(),
  canPaste: () => false,
  canCutCopy: () => false,
  executeCommand() {},
  wallLengthDialog: { show() {}, hide() {}, isOpen: () => false },
  askToMoveStructures: (onAnswer) => onAnswer(false),
  askForViewName: (_view, onClosed) => onClosed(),
}

declare module '../utility/config' {
  interface KavriConfig {
    /** Nothing can be changed, and no layer is active. */
    readOnlyMode?: boolean
    /** Diagrams are only turned into pictures. */
    rasterizerMode?: boolean
    /** The diagram being edited is itself a template. */
    templateMode?: boolean
    /** The stacking level from which the editor's floating parts count. */
    beginZIndex?: number
  }
}
