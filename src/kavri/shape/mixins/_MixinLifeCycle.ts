import { kvrMeta } from '../../tenum'
import type { _MixinMetadata } from '../_MixinMetadata'
import { mixin } from '../mixin'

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
        check(this.initStart(), 'initStart failed')
        if (this.loadMetadata()) this.initStored()
        else this.initFresh()
        check(this.initComplete(), 'initComplete failed')
      } finally {
        this.endMetaDataTransaction()
      }
    }

    private initStored() {
      const stored = Number(this.getMetadata(kvrMeta.version) ?? -1)
      const version = Number.isNaN(stored) ? -1 : stored
      check(version <= this.version, 'shape metadata version is > current version')
      if (version < this.version) {
        check(this.upgrade(version), 'upgrade failed')
        this.setMetadata(kvrMeta.version, this.version)
      }
      check(this.initExisting(), 'initExisting failed')
    }

    private initFresh() {
      check(this.initNew(), 'initNew failed')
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
  if (!succeeded) throw new Error(`Unable to complete shape initialization: ${details}.`)
}
