import { html } from 'lit-html'
import { whileArriving } from '../../diagram/transactor/pasting'
import { decodeCsv, readCsv } from '../../measuring/csv'
import { nls } from '../../nls'
import { ImportXYMeasurementsDialog } from '../../pane/ImportXYMeasurementsDialog'
import { id } from '../../tenum'
import { Button, ConfirmDialog, type ConfirmDialogOptions, registry } from '../../ui'
import { arrived } from '../../utility/expectedFile'
import { XYMeasurementMarkerGrid } from './grids'

const texts = nls.nls_XYMeasurement

function findGrid(): XYMeasurementMarkerGrid | undefined {
  const grid = registry.byId(id.xyMeasurementMarkerGrid)
  return grid instanceof XYMeasurementMarkerGrid ? grid : undefined
}

/** Replaces the points of the X-Y measurement on its page by those of a file. */
export class XYMeasurementImportCsvButton extends Button {
  private readonly chooser = Object.assign(document.createElement('input'), { type: 'file', hidden: true })
  private question: ConfirmDialog | undefined
  private refusal: ConfirmDialog | undefined
  /** How many files the user has chosen. The last one counts, however long an older one takes. */
  private chosen = 0
  private dialog: ImportXYMeasurementsDialog | undefined

  constructor() {
    super({ label: texts.importMeasurements })
    this.onClick = () => this.openFileSelector(true)
    document.body.append(this.chooser)
    this.own({ remove: () => this.chooser.remove() })
    this.listen(this.chooser, 'change', () => {
      const file = this.chooser.files?.[0]
      // The same file can be chosen again.
      this.chooser.value = ''
      if (file) void whileArriving(this.readFile(file))
    })
  }

  openFileSelector(asksFirst: boolean): void {
    if (!asksFirst || !findGrid()?.hasPoints) {
      this.chooser.click()
      return
    }
    this.question ??= this.offerFiles({
      id: id.csvConfirmDataReplace,
      title: texts.overwriteData,
      content: texts.overwriteDataMsg,
    })
    void this.question.present()
  }

  /** A dialog whose OK opens the choice of a file. */
  private offerFiles(options: ConfirmDialogOptions): ConfirmDialog {
    const dialog = this.own(new ConfirmDialog({ className: 'kvr-csv-message', ...options }))
    dialog.onExecute = () => this.openFileSelector(false)
    return dialog
  }

  private async readFile(given: File): Promise<void> {
    const turn = ++this.chosen
    const asking = findGrid()?.measurement?.getId()
    const file = await arrived(given)
    if (!file || turn !== this.chosen || this.destroyed) return
    const properties = registry.byId(id.shapePropertyDialog)
    properties?.set('disabled', true)
    const read = await file
      .arrayBuffer()
      .then((bytes) => readCsv(decodeCsv(new Uint8Array(bytes))))
      .catch(() => ({ refusal: texts.unableToImportMsg }))
    properties?.set('disabled', false)
    const measurement = findGrid()?.measurement
    // Its user may have gone on to another measurement, whose points the file would replace.
    if (this.destroyed || !measurement || measurement.getId() !== asking) return
    if ('refusal' in read) {
      this.refuse(read.refusal)
      return
    }
    this.dialog ??= this.own(
      new ImportXYMeasurementsDialog({
        onImport: ({ markers }) => findGrid()?.setEntries(markers),
        onChangeFile: () => this.openFileSelector(false),
      }),
    )
    this.dialog.show(read, measurement.getFrame())
  }

  private refuse(message: string): void {
    this.refusal ??= this.offerFiles({
      id: id.invalidCsvImportDialog,
      title: texts.unableToImportTitle,
      buttonOk: texts.selectADifferentFile,
    })
    this.refusal.content = html`<p style="text-align: center">${message}</p>`
    void this.refusal.present()
  }
}
