/*
 * Applies path edits from the menu to the shape's core as commands. The four named edits go
 * through editSegments, which looks for path editing on the core, and then through editCore, which
 * changes the shape and brings its surroundings up to date.
 */
import { changeShape } from '../changeShape'
import { mixin } from '../mixin'
import { finder } from '../roles'
import type { _ShapeBase } from '../ShapeBase'
import type { ShapeCommand } from '../types'
import type { WithCore } from './_MixinCore'

/** What the menu offers on the path that is the shape's core. Each answers the command that it has run. */
export interface WithSegmentEdits {
  smoothPath(): ShapeCommand[]
  deleteSegment(vertex: number): ShapeCommand[]
  mergeSegment(vertex: number): ShapeCommand[]
  splitSegment(segment: number): ShapeCommand[]
  /** Changes the core by a command; decoration, marks and handles follow. */
  editCore(edit: (shape: this) => void): ShapeCommand[]
}

type SegmentEdit = Exclude<keyof WithSegmentEdits, 'editCore'>
const asEditablePath = finder<Record<SegmentEdit, (index?: number) => void>>('smoothPath')

export const _MixinSegmentEdits = mixin<WithSegmentEdits, _ShapeBase & WithCore>([], (Base) => {
  abstract class SegmentEdits extends Base implements WithSegmentEdits {
    smoothPath() {
      return this.editSegments('smoothPath')
    }
    deleteSegment(vertex: number) {
      return this.editSegments('deleteSegment', vertex)
    }
    mergeSegment(vertex: number) {
      return this.editSegments('mergeSegment', vertex)
    }
    splitSegment(segment: number) {
      return this.editSegments('splitSegment', segment)
    }

    private editSegments(edit: SegmentEdit, index?: number): ShapeCommand[] {
      // Tested before a change is begun, so a core that is no editable path yields an empty list
      // and no command.
      if (!asEditablePath(this.core)) return []
      // The core is taken from the shape that changeShape passes in, so the edit lands on that
      // one.
      return this.editCore((shape) => asEditablePath(shape.core)?.[edit](index))
    }

    editCore(edit: (shape: this) => void): ShapeCommand[] {
      const commands = changeShape(this, (shape) => {
        edit(shape)
        // Done inside the change, so that the moved decoration belongs to the same command as the
        // edit.
        shape.refreshNonCoreElements()
      })
      // Without a command nothing was changed, and marks and handles can stay.
      if (commands.length) {
        this.selectionMarksRefresh()
        this.dragHandlesRefresh()
      }
      return commands
    }
  }
  return SegmentEdits
})
