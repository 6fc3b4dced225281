import type { Connection } from './session'

/** A page that is true to scale on its own paper only. */
export interface ScaledPage {
  /** Inches. */
  width: number
  height: number
  /** The drawing goes over several pages, which are laid side by side. */
  isPart: boolean
}

/** In Edge it may have another beginning. */
export const isPrintWindow = (address: string) => /^\w+:\/\/print\b/.test(address)

/** The browser's own window for printing, which starts with what suits the printer and was chosen the last time. */
export class PrintWindow {
  private page: ScaledPage | null = null

  /** The last one that was opened. */
  private id = ''

  constructor(private readonly connection: Connection) {
    // A new one has its address only later, and tells it again.
    connection.browser.on('Target.targetInfoChanged', ({ targetInfo: { targetId, url } }) => {
      if (targetId === this.id || !isPrintWindow(url)) return
      this.id = targetId
      // It may have been closed meanwhile.
      this.start(targetId).catch(() => {})
    })
  }

  /** Tells what the next one will print; nothing when that has no scale. */
  prepare(page: ScaledPage | null): void {
    this.page = page
  }

  /** Before its own scripts have run, makes it start with what suits the page. */
  private async start(targetId: string): Promise<void> {
    const source = `(${startForPage})(${JSON.stringify(this.page)})`
    this.page = null
    const window = await this.connection.attach(targetId)
    await window.send('Page.enable')
    await window.send('Page.addScriptToEvaluateOnNewDocument', { source, runImmediately: true })
  }
}

interface Paper {
  width_microns: number
  height_microns: number
  /** Where the printer's right edge begins. */
  imageable_area_right_microns?: number
  is_default?: boolean
  /** What the printer calls it. */
  vendor_id?: string
}

/** What the print window holds its settings in. These are the browser's own names, and may change. */
interface Settings {
  destination?: { id: string; capabilities?: { printer?: { media_size?: { option: Paper[] } } } }
  getSetting(name: string): { setFromUi: boolean }
  setSettingPath_(path: string, value: unknown): void
  setSetting(name: string, value: unknown, onlyNow: boolean): void
  /** The defaults of another printer come into force. */
  updateSettingsFromDestination(): void
  /** What was chosen for earlier prints comes into force, once. */
  applyStickySettings(): void
  /** Both decide what can be chosen for this page. */
  updateSettingsAvailabilityFromDocumentSettings_(): void
  updateSettingsAvailabilityFromDestinationAndDocumentSettings_(): void
}

/** Runs in the print window and sees nothing of this module. Where the names are others, nothing happens. */
async function startForPage(page: ScaledPage | null): Promise<void> {
  const { prototype } = (await customElements.whenDefined('print-preview-model')) as { prototype: Settings }
  // Microns, as papers have them; no paper is near 0.
  const { width: across, height: down } = page ?? { width: 0, height: 0 }
  const [short, long] = [Math.min(across, down), Math.max(across, down)].map((side) =>
    Math.round(side * 25_400),
  )
  const isNear = (a: number, b: number) => Math.abs(a - b) < 1300
  const isOfPage = ({ width_microns, height_microns }: Paper) =>
    isNear(Math.min(width_microns, height_microns), short!) &&
    isNear(Math.max(width_microns, height_microns), long!)
  const sizesOf = ({ destination }: Settings) => destination?.capabilities?.printer?.media_size
  /**
   * On Linux a sheet of 11 x 17 inches is always ordered as "Ledger". Printers that call it otherwise take their
   * default paper instead, and shrink the page once it can't notice any more.
   */
  const isDelivered = ({ height_microns, vendor_id, is_default }: Paper) =>
    height_microns !== 431_800 ||
    vendor_id === 'Ledger' ||
    is_default ||
    !navigator.platform.startsWith('Linux')
  const preparePapers = (settings: Settings) => {
    const sizes = sizesOf(settings)
    if (!page || !sizes || settings.destination?.id === 'Save as PDF') return
    sizes.option = sizes.option.filter(isDelivered)
    // By its edges a page tells a printer, which shrinks what is too large, from a PDF. Some printers have none.
    for (const paper of sizes.option) {
      const { width_microns: width, imageable_area_right_microns: right = width } = paper
      paper.imageable_area_right_microns = Math.min(right, width - 2000)
    }
  }
  const choosePaper = (settings: Settings) => {
    const fitting = sizesOf(settings)?.option.filter(isOfPage) ?? []
    const paper = fitting.find(({ is_default }) => is_default) ?? fitting[0]
    if (!paper) return
    // Printers round their sizes, and only by the exact one does Linux find the printer's name for it.
    const isUpright = paper.width_microns < paper.height_microns
    paper.width_microns = isUpright ? short! : long!
    paper.height_microns = isUpright ? long! : short!
    settings.setSetting('mediaSize', paper, true)
  }
  /** What would make the page smaller isn't offered: the page can't find it out. */
  const keepScale = (settings: Settings) => {
    if (!page) return
    for (const name of ['pagesPerSheet', 'scaling', 'scalingType', 'margins'])
      settings.setSettingPath_(`${name}.available`, false)
  }
  let printer: unknown
  const changes = {
    updateSettingsFromDestination(settings: Settings) {
      const { capabilities } = settings.destination ?? {}
      if (capabilities === printer) return
      printer = capabilities
      preparePapers(settings)
      choosePaper(settings)
      if (page?.isPart && !settings.getSetting('duplex').setFromUi) settings.setSetting('duplex', false, true)
    },
    applyStickySettings(settings: Settings) {
      settings.setSetting('scalingType', 0, true)
      settings.setSetting('margins', 0, true)
      choosePaper(settings)
      if (page?.isPart) settings.setSetting('duplex', false, true)
      keepScale(settings)
    },
    updateSettingsAvailabilityFromDocumentSettings_: keepScale,
    updateSettingsAvailabilityFromDestinationAndDocumentSettings_: keepScale,
  }
  for (const name of Object.keys(changes) as (keyof typeof changes)[]) {
    const original = prototype[name]
    prototype[name] = function () {
      original.call(this)
      try {
        changes[name](this)
      } catch {
        // The window goes on as it is.
      }
    }
  }
}
