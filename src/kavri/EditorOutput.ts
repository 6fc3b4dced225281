import { exportImage, store } from './editor/documents/store'
import { fittedDocument } from './editor/print/fittedPrint'
import { print } from './editor/print/printFrame'
import { scaledDocument } from './editor/print/scaledPrint'
import type { OutputOptions, PagedOptions } from './editor/print/storedForPrint'
import { viewsDocument } from './editor/print/viewsPrint'
import { nls } from './nls'
import { ExportImageOptionsDialog } from './pane/export'
import { type PrintOptions, PrintOptionsDialog } from './pane/print'
import { type ExportTarget, exportTarget, id, Topic } from './tenum'
import { publish, Subscriptions } from './topic'
import { UserSettings } from './utility/UserSettings'
import { download } from './utility/UtilityDownload'

type OnChosen = Parameters<ExportImageOptionsDialog['show']>[0]

let subscriptions: Subscriptions | undefined
let exportDialog: ExportImageOptionsDialog | undefined
let printDialog: PrintOptionsDialog | undefined

function checkInitialized(): void {
  if (!subscriptions) throw new Error('EditorOutput is not initialized')
}

const report = (error: unknown) => publish(Topic.exceptionOccurred, error)
const toOptions = (options: unknown) =>
  (options && typeof options === 'object' ? options : {}) as OutputOptions

/** What leaves the editor on paper or as a file. None of it marks the diagram as stored. */
export const EditorOutput = {
  initialize(): void {
    if (subscriptions) throw new Error('EditorOutput is already initialized')
    subscriptions = new Subscriptions()
    subscriptions.subscribe(Topic.cmdPrintDiagram, (options) => this.printDiagram(toOptions(options)))
    subscriptions.subscribe(Topic.cmdExportImage, (options) => this.exportImage(toOptions(options)))
    subscriptions.subscribe(Topic.cmdSaveDiagram, (options) => this.saveDiagram(toOptions(options)))
  },

  reset(): void {
    checkInitialized()
    subscriptions?.remove()
    exportDialog?.destroy()
    printDialog?.destroy()
    subscriptions = exportDialog = printDialog = undefined
  },

  /** Asks how to print, and prints. */
  printDiagram(output: OutputOptions): void {
    checkInitialized()
    printDialog ??= new PrintOptionsDialog({ id: id.printOptionsDialog, title: nls.core.printDiagramTitle })
    const onChosen = (isWanted: boolean, chosen?: PrintOptions) => {
      if (isWanted && chosen) void printAs(chosen, output).catch(report)
    }
    void printDialog.show(onChosen, output.viewKey as number | undefined)
  },

  /** Asks how to make the picture, unless the options say more than what to show. */
  exportImage(options: OutputOptions): void {
    checkInitialized()
    if (Object.keys(options).some((name) => name !== 'viewKey')) savePicture(options)
    else
      this.showExportImageOptionsDialog(exportTarget.file, (isWanted, chosen) => {
        if (isWanted) savePicture({ ...options, ...chosen })
      })
  },

  showExportImageOptionsDialog(target: ExportTarget, onChosen: OnChosen): void {
    checkInitialized()
    const { exportAsImageTitle, copyToClipboardAsImageTitle } = nls.core
    exportDialog ??= new ExportImageOptionsDialog({
      id: id.exportImageOptionsDialog,
      title: exportAsImageTitle,
    })
    const { width, height, margin, format, resolutionPixels } = UserSettings.getSetting('exportOptions')
    exportDialog.configure(target, {
      title: target === exportTarget.clipboard ? copyToClipboardAsImageTitle : exportAsImageTitle,
      width,
      height,
      margin,
      format,
      resolution: resolutionPixels,
      includeMeasurements: UserSettings.getSetting('includeFieldMeasurementsExport'),
    })
    void exportDialog.show(onChosen)
  },

  saveDiagram(options: OutputOptions): void {
    checkInitialized()
    const save = (text = '') => download(text, `${nls.core.diagramFileName}.svg`, 'image/svg+xml')
    store(options, save, undefined, true)
  },
}

async function printAs(chosen: PrintOptions, output: OutputOptions): Promise<void> {
  const { includeFieldMeasurements, page, scaleFactor, printAllViews, printSelectedViews } = chosen
  const options = { ...output, includeFieldMeasurements }
  if (!page || !scaleFactor) return print(await fittedDocument(chosen, options))
  const paged: PagedOptions = { ...chosen, page, scaleFactor }
  const isOnePicture = output.viewKey || !(printAllViews || printSelectedViews)
  return print(await (isOnePicture ? scaledDocument(paged, options) : viewsDocument(paged, options)))
}

function savePicture(options: OutputOptions): void {
  const save = (image: string) => {
    const [, type = 'image/png'] = /^data:([^;,]+)/.exec(image) ?? []
    download(image, `${nls.core.exportImageFileName}.${type.slice('image/'.length)}`, type)
  }
  exportImage({ ...options, includePrefix: true }, save)
}
