import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { getLocale } from '../utility/i18n'
import { appFolder } from '../utility/paths'
import { documentViewer } from './documentViewer'

const pathFor = (locale: string) => `resources/editor/dist/kavri/resource/locales/${locale}/quickStart.pdf`

export const show = documentViewer('Quick start', 'Quick Start Guide', () => {
  // As in the editor, all countries have the one Arabic and the one Italian.
  const path = pathFor(
    getLocale()
      .toLowerCase()
      .replace(/^ar\b.*/, 'ar-eg')
      .replace(/^it\b.*/, 'it-it'),
  )
  return existsSync(join(appFolder, path)) ? path : pathFor('en-us')
})
