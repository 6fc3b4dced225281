import type { Transaction } from './Transaction'

export interface HistoryLimits {
  nMaxSize?: number
  nMinSize?: number
  maxTotalWeight?: number
}

/** The recorded edits, newest first. */
export class History {
  readonly transactions: Transaction[] = []
  nMaxSize: number
  /** So many of the newest entries stay, whatever they weigh. */
  nMinSize: number
  maxTotalWeight: number
  totalWeight = 0
  /** The newest entry that is applied: those before it are undone. -1 without entries. */
  nLastExecuted = -1

  constructor({ nMaxSize = 100, nMinSize = 25, maxTotalWeight = 5000 }: HistoryLimits = {}) {
    this.nMaxSize = nMaxSize
    this.nMinSize = nMinSize
    this.maxTotalWeight = maxTotalWeight
  }

  /** Answers the entry that holds the transaction now; by force, that's the newest one. */
  transactionAdd(transaction: Transaction, force = false): Transaction {
    const newest = this.transactions[0]
    if (this.nLastExecuted === 0 && newest) {
      const weight = newest.getWeight()
      if (newest.merge(transaction, force)) {
        this.totalWeight += newest.getWeight() - weight
        return newest
      }
    }
    this.dropUndone()
    this.transactions.unshift(transaction)
    this.totalWeight += transaction.getWeight()
    this.nLastExecuted = 0
    this.trim()
    return transaction
  }

  private dropUndone(): void {
    for (; this.nLastExecuted > 0; this.nLastExecuted--) this.remove(this.transactions.shift())
  }

  private trim(): void {
    const isTooLong = () => this.transactions.length > this.nMaxSize
    const isTooHeavy = () =>
      this.transactions.length > this.nMinSize && this.totalWeight > this.maxTotalWeight
    while (isTooLong() || isTooHeavy()) this.remove(this.transactions.pop())
  }

  private remove(transaction: Transaction | undefined): void {
    this.totalWeight -= transaction?.getWeight() ?? 0
  }

  getNewestApplied(): Transaction | undefined {
    return this.transactions[this.nLastExecuted]
  }

  /** Another layer or view is a step, too, but changes nothing. */
  getNewestChange(): Transaction | undefined {
    return this.transactions.slice(Math.max(0, this.nLastExecuted)).find(({ isDirtying }) => isDirtying)
  }

  /** Undoes an entry, whatever was recorded after it, and forgets it. */
  takeBack(transaction: Transaction): void {
    const index = this.transactions.indexOf(transaction)
    if (index < this.nLastExecuted) return
    // Later edits may have joined the same streets: they are joined anew.
    if (index > this.nLastExecuted) transaction.joined = null
    transaction.undo()
    for (const later of this.transactions.slice(this.nLastExecuted, index)) later.done()
    this.remove(this.transactions.splice(index, 1)[0])
    if (!this.transactions.length) this.nLastExecuted = -1
  }

  transactionsDeleteAll(): void {
    this.transactions.length = 0
    this.totalWeight = 0
    this.nLastExecuted = -1
  }

  undo(): Transaction | undefined {
    if (!this.getEnableUndo()) return undefined
    const transaction = this.transactions[this.nLastExecuted]
    transaction.undo()
    this.nLastExecuted++
    return transaction
  }

  redo(): Transaction | undefined {
    if (!this.getEnableRedo()) return undefined
    const transaction = this.transactions[this.nLastExecuted - 1]
    transaction.redo()
    this.nLastExecuted--
    return transaction
  }

  /** After storing, undoing any entry leaves the diagram different from what was stored. */
  resetWasDirtyFlags(): void {
    for (const transaction of this.transactions) transaction.wasDirty = true
  }

  getEnableUndo(): boolean {
    return this.nLastExecuted >= 0 && this.nLastExecuted < this.transactions.length
  }

  getEnableRedo(): boolean {
    return this.nLastExecuted > 0
  }
}
