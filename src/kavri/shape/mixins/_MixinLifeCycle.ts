/*
 * Runs the initialization of a shape as a fixed sequence of overridable steps. After initStart, a
 * shape with stored metadata is checked, upgraded if older and passed to initExisting, while one
 * without goes to initNew; both end in initComplete. A step that answers false stops the sequence
 * with an exception. The hooks here answer true, so a shape overrides just those it needs.
 */
import { format, nls } from '../../nls'
import { kvrMeta } from '../../tenum'
import type { _MixinMetadata } from '../_MixinMetadata'
import { MissingParts } from '../agents'
import { mixin } from '../mixin'

const text = nls.errorMessages

/** Steps of an initialization answer whether they succeeded. */
export interface WithLifeCycle {
  initStart(): boolean
  initNew(): boolean
  upgrade(storedVersion: number): boolean
  initExisting(): boolean
  initComplete(): boolean
  onChangeUndo(): boolean
  onChangeRedo(): boolean
  onShapeAdd(): boolean
  onShapeDelete(): boolean
  onShapeMove(): boolean
}

export const _MixinLifeCycle = mixin<WithLifeCycle, _MixinMetadata>([], (Base) => {
  abstract class LifeCycle extends Base implements WithLifeCycle {
    override init() {
      this.beginMetaDataTransaction()
      try {
        // A failure this early has an error type of its own, which lets callers tell it from
        // failures of the later steps.
        if (!this.initStart()) throw new MissingParts(describe(text.initStartFailed))
        if (this.loadMetadata()) this.initStored()
        else this.initFresh()
        check(this.initComplete(), text.initCompleteFailed)
      } finally {
        // Runs after a failed step as well, so the transaction is not left open.
        this.endMetaDataTransaction()
      }
    }

    private initStored() {
      const stored = Number(this.getMetadata(kvrMeta.version) ?? -1)
      // A missing or non-numeric version counts as -1, older than version 0. With this.version at
      // 5, a stored 3 leads to upgrade(3) and then 5 is written, while a stored 6 is refused.
      const version = Number.isNaN(stored) ? -1 : stored
      check(version <= this.version, text.shapeMetadataVersionGreater)
      if (version < this.version) {
        check(this.upgrade(version), text.shapeUpgradeFailed)
        this.setMetadata(kvrMeta.version, this.version)
      }
      check(this.initExisting(), text.initExistingFailed)
    }

    private initFresh() {
      check(this.initNew(), text.initNewFailed)
      this.setMetadata(kvrMeta.version, this.version)
    }

    initStart() {
      return true
    }
    initNew() {
      return true
    }
    upgrade(_storedVersion: number) {
      return true
    }
    initExisting() {
      return true
    }
    initComplete() {
      return true
    }
    onChangeUndo() {
      return true
    }
    onChangeRedo() {
      return true
    }
    onShapeAdd() {
      return true
    }
    onShapeDelete() {
      return true
    }
    onShapeMove() {
      return true
    }
  }
  return LifeCycle
})

function check(succeeded: boolean, details: string): void {
  if (!succeeded) throw new Error(describe(details))
}

const describe = (details: string) => format(text.unableToCompleteShapeInitialization, { details })
