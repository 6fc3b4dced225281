import { kavri } from '../../kavri/kavri'
import { Topic } from '../../kavri/tenum'
import { publish } from '../../kavri/topic'
import { firstDifference, stored } from './outputs'

/**
 * Tapes and markers are as large in a file as its frame asks for, and measurements go with it and widen it by a
 * setting, which no undo takes back. Here all files are alike.
 */
const storedAlike = () =>
  stored({ zoomTo: { left: -1000, top: 1000, width: 2000, height: 2000 }, includeFieldMeasurements: true })

/** Remembers what the diagram looked like after each undo step. */
export class Past {
  private texts = new WeakMap<object, string>()
  private readonly start = {}

  constructor() {
    const history = kavri.transactor.transactionHistory
    const unlimited = { nMaxSize: Number.POSITIVE_INFINITY, maxTotalWeight: Number.POSITIVE_INFINITY }
    Object.assign(history, unlimited)
    const { transactionAdd, takeBack } = history
    history.transactionAdd = (...edit) => {
      const step = transactionAdd.apply(history, edit)
      this.texts.delete(step)
      return step
    }
    history.takeBack = (drawing) => {
      takeBack.call(history, drawing)
      this.texts = new WeakMap()
    }
  }

  private get newest(): object {
    return kavri.transactor.transactionHistory.getNewestApplied() ?? this.start
  }

  async note(): Promise<void> {
    this.texts.set(this.newest, await storedAlike())
  }

  /** Goes back to the beginning and forth again; answers where the text isn't what it was. */
  async replay(): Promise<string[]> {
    const { transactor } = kavri
    // While a drawing goes on, undo would take back its corners.
    publish(Topic.terminateDraw)
    kavri.diagramManager.shapesUnselectAll()
    await this.note()
    const end = this.newest
    const faults: string[] = []
    const check = async (way: string) => {
      const [expected, found] = [this.texts.get(this.newest), await storedAlike()]
      if (expected !== undefined && expected !== found)
        faults.push(`${way}: ${firstDifference(expected, found)}`)
    }
    while (transactor.getEnableUndo()) {
      transactor.transactionUndo()
      await check('undo')
    }
    while (this.newest !== end) {
      transactor.transactionRedo()
      await check('redo')
    }
    return faults
  }
}
