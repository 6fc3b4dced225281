import { ContextMenu } from '../observer/ContextMenu'
import { DragClones } from '../observer/DragClone'
import { DragDrop } from '../observer/DragDrop'
import { DragExisting } from '../observer/DragExisting'
import { DragHandle } from '../observer/DragHandle'
import { DragSelect } from '../observer/DragSelect'
import { DrawNew } from '../observer/DrawNew'
import { DrawResume } from '../observer/DrawResume'
import { Pan } from '../observer/Pan'
import { PreDraw } from '../observer/PreDraw'
import { Ready } from '../observer/Ready'
import { ScaleImage, type ScaleImageQuestions } from '../observer/ScaleImage'
import { StripeEraser } from '../observer/StripeEraser'
import { ZoomPan } from '../observer/ZoomPan'
import { ScaleImageDialogInstructions } from '../pane/questions'
import { ScaleImageDialogSize } from '../pane/ScaleImageDialogSize'
import { Topic } from '../tenum'

/** One of each interaction mode, by name. At most one is active. */
export function createModes() {
  return {
    ready: new Ready(),
    zoomPan: new ZoomPan(),
    preDraw: new PreDraw(),
    drawNew: new DrawNew(),
    drawResume: new DrawResume(),
    scaleImage: new ScaleImage(scaleImageDialogs()),
    dragExisting: new DragExisting(),
    dragShapeHandle: new DragHandle(),
    dragClone: new DragClones(),
    stripeEraser: new StripeEraser(),
    dragSelect: new DragSelect(Topic.terminateDraw),
    dragZoom: new DragSelect(Topic.panTerminated),
    dragDrop: new DragDrop(),
    contextMenu: new ContextMenu(),
    pan: new Pan(),
  }
}

export type Modes = ReturnType<typeof createModes>
export type ModeName = keyof Modes

/** The dialogs are made when they are first needed, and kept. */
function scaleImageDialogs(): ScaleImageQuestions {
  let instructions: ScaleImageDialogInstructions | undefined
  let size: ScaleImageDialogSize | undefined
  return {
    instruct(onAnswer) {
      instructions ??= new ScaleImageDialogInstructions()
      instructions.show(onAnswer)
    },
    askLength(onAnswer, line) {
      size ??= new ScaleImageDialogSize()
      size.show(onAnswer, line)
    },
  }
}
