import { getLocale } from '../utility/i18n'
import { documentViewer, firstThere } from './documentViewer'

const pathsFor = (locale: string) => [
  `resources/editor/dist/kavri/resource/locales/${locale}/quickStart.pdf`,
  `src/documents/quickStart/${locale}.html`,
]

export const show = documentViewer('Quick start', 'Quick Start Guide', () => {
  // As in the editor, all countries have the one Arabic and the one Italian.
  const locale = getLocale()
    .toLowerCase()
    .replace(/^ar\b.*/, 'ar-eg')
    .replace(/^it\b.*/, 'it-it')
  return firstThere(...pathsFor(locale), ...pathsFor('en-us'))
})
