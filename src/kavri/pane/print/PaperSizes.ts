import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { Measurement } from '../../utility/Measurement'
import type { Size } from './pageLayout'

/** What stands above a printed diagram. */
export interface PrintHeader {
  title: string
  header?: { caption: string; value: string }[][]
  diagramCaption?: string
}

/** What is known of the paper that the user has; lengths in inches. */
export interface UserPaper {
  /** Language and country, as in "en-CA". */
  locale: string
  /** The paper of the printer. */
  size?: Size
}

/** A page that is true to scale on its own paper only; lengths in inches. */
export interface ScaledPage extends Size {
  /** The drawing goes over several pages, which are laid side by side. */
  isPart: boolean
}

/** What hosts can do about the user's printer, and pages can't. */
export interface PrinterAccess {
  /** Proposes at once what is known, and again when the printer has answered. */
  findPaper(propose: (paper: UserPaper) => void): void
  /** Told what will be printed next; nothing when that has no scale. */
  prepare(page?: ScaledPage): void
  /** False where the print window opens as it was used last: its user has to choose the paper there, too. */
  isPrepared?: boolean
}

declare module '../../kavri' {
  interface Kavri {
    printHeaderConfiguration?: PrintHeader | null
    printerAccess?: PrinterAccess
  }
}

/** Nobody keeps out of the print window what makes pages smaller, or what else is wrong for them. */
export const isPrintWindowOpen = () => kavri.printerAccess?.isPrepared === false

export type PageOrientation = 'portrait' | 'landscape'

const labels = nls.nlsPrintOptionsDialog

interface Paper {
  label: string
  width: number
  height: number
  unit: 'in' | 'cm'
  name?: string
}

const inch = (width: number, height: number) => ({ width, height, unit: 'in' }) as const
const cm = (width: number, height: number) => ({ width, height, unit: 'cm' }) as const

/** The id of a paper is its place. Without a name that browsers know, its page size is its measures. */
const papers: readonly Paper[] = [
  { label: labels.letter, ...inch(8.5, 11), name: 'letter' },
  { label: labels.legal, ...inch(8.5, 14), name: 'legal' },
  { label: labels.ledger, ...inch(11, 17), name: 'ledger' },
  { label: labels.A0, ...cm(84.1, 118.9) },
  { label: labels.A1, ...cm(59.4, 84.1) },
  { label: labels.A2, ...cm(42, 59.4) },
  { label: labels.A3, ...cm(29.7, 42), name: 'A3' },
  { label: labels.A4, ...cm(21, 29.7), name: 'A4' },
  { label: labels.A5, ...cm(14.8, 21), name: 'A5' },
  { label: labels.B4, ...cm(25, 35.3), name: 'B4' },
  { label: labels.B5, ...cm(17.6, 25), name: 'B5' },
  { label: labels.superB, ...inch(13, 19) },
  { label: labels.JISB4, ...cm(25.7, 36.4), name: 'JIS-B4' },
  { label: labels.JISB5, ...cm(18.2, 25.7), name: 'JIS-B5' },
  { label: labels.ARCHA, ...inch(9, 12) },
  { label: labels.ARCHB, ...inch(12, 18) },
  { label: labels.ARCHC, ...inch(18, 24) },
  { label: labels.ARCHD, ...inch(24, 36) },
  { label: labels.ARCHE, ...inch(36, 48) },
  { label: labels.ARCHE1, ...inch(30, 42) },
  { label: labels.ARCHE2, ...inch(26, 38) },
  { label: labels.ARCHE3, ...inch(27, 39) },
  { label: labels.ENGA, ...inch(8.5, 11) },
  { label: labels.ENGC, ...inch(17, 22) },
  { label: labels.ENGD, ...inch(22, 34) },
  { label: labels.ENGE, ...inch(34, 44) },
  { label: labels.ENGF, ...inch(28, 40) },
]

const LETTER = 0
const A4 = 7

/** The countries whose offices use Letter, and Latin America where no country is told. */
const LETTER_REGIONS = 'BZ CA CL CO CR GT MX NI PA PH PR SV US VE 419'.split(' ')

const isMetric = () => Measurement.currentUom === Measurement.uoms.meters

/** Lengths of pages are told to a thousandth of an inch. */
export function roundPageDimension(inches: number): number {
  return Math.round(inches * 1000) / 1000
}

export function formatPageDimension(inches: number): string {
  return `${roundPageDimension(inches)}in`
}

export interface PaperSize {
  label: string
  /** Inches, upright. */
  width: number
  height: number
  /** The page size as a style sheet takes it. */
  cssPageSize: string
  getMaxMargin(): number
}

export function getPaperSize(id: number): PaperSize | undefined {
  const paper = papers[id]
  if (!paper) return undefined
  const { label, unit, name } = paper
  const toInches = (length: number) => roundPageDimension(unit === 'cm' ? length / 2.54 : length)
  const width = toInches(paper.width)
  const height = toInches(paper.height)
  return {
    label,
    width,
    height,
    cssPageSize: name ?? `${paper.width}${unit} ${paper.height}${unit}`,
    /** A third of the shorter side, in whole inches or centimetres. */
    getMaxMargin() {
      const step = isMetric() ? Measurement.oneCentimeter : 1
      return Math.round(Math.min(width, height) / 3 / step) * step
    },
  }
}

export function getMinMargin(): number {
  return isMetric() ? 0.7 * Measurement.oneCentimeter : 0.25
}

export function getDefaultMargin(): number {
  return isMetric() ? Measurement.oneCentimeter : 0.5
}

const BORDER = 0.003
const PADDING = 0.003

/** Room that keeps printers from spilling over to another page. */
const SLACK = 0.05

/** Firefox writes the address and the date into a margin, which is at least as wide then. */
const LEAST_MARGIN = globalThis.CSS?.supports('-moz-appearance', 'none') ? 0.6 : 0

/** A page as it lies in the printer; all lengths in inches. */
export class PrintablePage {
  readonly contentPaddingWidth = PADDING

  constructor(
    readonly width: number,
    readonly height: number,
    readonly margin: number,
    readonly layout: PageOrientation,
    readonly cssPageSize: string,
  ) {}

  getPrintWidth(): number {
    return roundPageDimension(this.width - 2 * this.margin - SLACK)
  }

  getPrintHeight(): number {
    return roundPageDimension(this.height - this.margin - Math.max(this.margin, LEAST_MARGIN) - SLACK)
  }

  getContentWidth(): number {
    return roundPageDimension(this.getPrintWidth() - BORDER - PADDING)
  }

  getContentHeight(): number {
    return roundPageDimension(this.getPrintHeight() - BORDER - PADDING)
  }
}

/** The page of that paper; the margin is held between the smallest and the largest that it allows. */
export function getPrintablePage(id: number, marginInches: number, layout: PageOrientation): PrintablePage {
  const paper = getPaperSize(id)
  if (!paper) throw new Error(`Invalid paper size id: ${id}`)
  const { width, height, cssPageSize } = paper
  const margin = roundPageDimension(Math.max(getMinMargin(), Math.min(marginInches, paper.getMaxMargin())))
  return layout === 'landscape'
    ? new PrintablePage(height, width, margin, layout, `${cssPageSize} landscape`)
    : new PrintablePage(width, height, margin, layout, cssPageSize)
}

export const printHeaderRowHeight = 0.31
export const printHeaderTitleHeight = 0.2

/** Inches that the host's header takes from the page; 0 without one. */
export function getHeaderHeight(): number {
  const configuration = kavri.printHeaderConfiguration
  if (!configuration) return 0
  const { header = [], diagramCaption } = configuration
  return header.length * printHeaderRowHeight + (diagramCaption ? printHeaderTitleHeight : 0) + 0.1
}

/** The id of the paper that the printer has, or else of the one that is usual in the country. */
export function findUsualPaper({ locale, size }: UserPaper): number {
  const { region = '' } = new Intl.Locale(locale).maximize()
  const usual = LETTER_REGIONS.includes(region) ? LETTER : A4
  const found = size ? papers.findIndex((_, id) => isSameSize(getPaperSize(id)!, size)) : -1
  return found < 0 ? usual : found
}

/** Printers round their sizes, and may list a paper lying. */
function isSameSize(paper: Size, { width, height }: Size): boolean {
  const isNear = (a: number, b: number) => Math.abs(a - b) < 0.05
  return isNear(paper.width, Math.min(width, height)) && isNear(paper.height, Math.max(width, height))
}

/** The papers to choose from, the usual one first. */
export function getPaperSizeOptions(usual: number): { label: string; value: number }[] {
  const options = papers.map(({ label }, value) => ({ label, value }))
  return [options[usual]!, ...options.filter(({ value }) => value !== usual)]
}
