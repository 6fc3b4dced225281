import { kavri } from '../kavri'
import { pageLocale } from '../nls'
import { isRightToLeft } from '../ui/config'

const locales = 'kavri/resource/locales'

export const Localization = {
  getLocale: () => pageLocale,

  /** Whether the page is laid out from right to left. */
  isRTL: isRightToLeft,

  /** Path of a document for users, such as "quickStart.pdf". */
  getProductResourcePath: (fileName: string) => `${locales}/${pageLocale}/${fileName}`,

  /** Path of a data file of the editor, such as "SymbolRings.txt". */
  getResourcePath: (fileName: string) => `${locales}/${pageLocale}/App/${fileName}`,
}

declare module '../kavri' {
  interface Kavri {
    Localization: typeof Localization
  }
}

kavri.Localization = Localization
