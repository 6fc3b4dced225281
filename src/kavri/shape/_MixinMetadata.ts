import {
  deserializeMetadata,
  type Metadata,
  type MetadataValue,
  serializeMetadata,
} from '../utility/UtilitySerialize'

/** What shapes and layers have in common: an element, and the metadata that is stored in it. */
export abstract class _MixinMetadata {
  /** Version of the stored form; a class with `_MixinLifeCycle` raises it and upgrades older ones. */
  version = 0
  private _metaData: Metadata | null = null
  private _metaDataTransactionLevel = 0
  /** Whether the element lacks something that the object holds. */
  private isMetadataUnwritten = false

  constructor(readonly node: SVGElement) {}

  /** Runs once, when the agent is made. */
  init(): void {
    this.loadMetadata()
  }

  /** Whether the element had metadata, an empty element included. */
  loadMetadata(): boolean {
    const stored = deserializeMetadata(this.node)
    this._metaData = stored ?? {}
    return stored !== null
  }

  /** A copy of the stored value. */
  getMetadata<Value = MetadataValue>(key: string): Value | undefined {
    const value = this.metadata[key] as Value | undefined
    return typeof value === 'object' ? structuredClone(value) : value
  }

  /** The stored value itself, to be read: the element follows a change of it with `setMetadata` only. */
  getMetadataRef<Value = MetadataValue>(key: string): Readonly<Value> | undefined {
    return this.metadata[key] as Value | undefined
  }

  setMetadata(key: string, value: unknown): void {
    const isKnown = value !== undefined && typeof value !== 'object' && this.metadata[key] === value
    if (isKnown && !this.isMetadataUnwritten) return
    this.metadata[key] = value as MetadataValue
    this.isMetadataUnwritten = true
    if (this._metaDataTransactionLevel === 0) this.writeMetadata()
  }

  /** The key stays, without a value, so that the element still counts as existing. */
  removeMetadata(key: string): void {
    this.setMetadata(key, undefined)
  }

  /** Until the matching end, changes are collected and then written once. */
  beginMetaDataTransaction(): void {
    this._metaDataTransactionLevel++
  }

  endMetaDataTransaction(): void {
    if (this._metaDataTransactionLevel === 0) return
    this._metaDataTransactionLevel--
    if (this._metaDataTransactionLevel === 0) this.writeMetadata()
  }

  /** Writes what open transactions have collected, and ends them. */
  saveMetadata(): void {
    if (this._metaDataTransactionLevel === 0 || !this._metaData) return
    this._metaDataTransactionLevel = 0
    this.writeMetadata()
  }

  private get metadata(): Metadata {
    // A shape whose initialization failed is still asked for its place in the layer, and more.
    if (!this._metaData) this.loadMetadata()
    return this._metaData!
  }

  private writeMetadata(): void {
    if (this._metaData && this.isMetadataUnwritten) serializeMetadata(this.node, this._metaData)
    this.isMetadataUnwritten = false
  }
}
