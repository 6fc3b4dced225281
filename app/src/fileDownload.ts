import type { Browser } from './runtime/browser'
import { globals } from './utility/globals'
import { i18n } from './utility/i18n'
import { log } from './utility/log'
import { showErrorBox } from './windows/dialog'

const FILE_NAMES = new Map([
  ['image/png', () => `${i18n('image')}.png`],
  ['image/jpeg', () => `${i18n('image')}.jpg`],
  ['image/svg+xml', () => `${i18n('diagram')}.svg`],
])

/** Proposes names for pictures and diagrams, and tells the user of a file that could not be written. */
export function handleImageFileDownloads({ downloads }: Pick<Browser, 'downloads'>): void {
  downloads.onDownload(async ({ name, type, window, save }) => {
    const outcome = await save(FILE_NAMES.get(type.split(';')[0]!)?.() ?? name)
    if (outcome !== 'failed') return outcome
    log.error(`A file of type ${type} could not be written.`)
    const advice = i18n(
      'The disk may be full, or you may not write to that folder. Save again, in another place.',
    )
    if (globals.uiEnabled) await showErrorBox(i18n('The file has not been saved.'), advice, window)
    return outcome
  })
}
