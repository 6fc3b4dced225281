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

interface Setting {
  value: unknown
}

interface Paper {
  width_microns: number
  height_microns: number
  is_default?: boolean
}

/** What the print window holds its settings in. These are the browser's own names, and may change. */
interface Settings extends HTMLElement {
  destination?: { capabilities?: { printer?: { media_size?: { option: Paper[] } } } }
  getSetting(name: string): Setting
  setSetting(name: string, value: unknown, onlyNow: boolean): void
  /** Another printer was chosen: its defaults come into force. */
  updateSettingsFromDestination(): void
  /** What the user chose for earlier prints comes into force. */
  applyStickySettings(): void
}

/** Runs in the print window and sees nothing of this module. Where the names are others, nothing happens. */
async function startForPage(page: ScaledPage | null): Promise<void> {
  const { prototype } = (await customElements.whenDefined('print-preview-model')) as { prototype: Settings }
  const { updateSettingsFromDestination, applyStickySettings } = prototype
  const sides = ({ width, height }: { width: number; height: number }) =>
    [width, height].sort((a, b) => a - b)
  const choosePaper = (settings: Settings) => {
    if (!page) return
    const wanted = sides(page)
    const papers = settings.destination?.capabilities?.printer?.media_size?.option ?? []
    const fitting = papers.filter((paper) =>
      sides({ width: paper.width_microns, height: paper.height_microns }).every(
        (side, at) => Math.abs(side / 25_400 - wanted[at]!) < 0.05,
      ),
    )
    const paper = fitting.find(({ is_default }) => is_default) ?? fitting[0]
    if (paper) settings.setSetting('mediaSize', paper, true)
  }
  let printer: unknown
  prototype.updateSettingsFromDestination = function () {
    const { value: isTwoSided } = this.getSetting('duplex')
    updateSettingsFromDestination.call(this)
    const { capabilities } = this.destination ?? {}
    if (capabilities === printer) return
    printer = capabilities
    choosePaper(this)
    if (page?.isPart) this.setSetting('duplex', isTwoSided, true)
  }
  prototype.applyStickySettings = function () {
    applyStickySettings.call(this)
    this.setSetting('scalingType', 0, true)
    this.setSetting('margins', 0, true)
    choosePaper(this)
    if (page?.isPart) this.setSetting('duplex', false, true)
  }
}
