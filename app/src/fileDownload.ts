import type { Browser } from './runtime/browser'
import { type Download, hasSaveDialog } from './runtime/downloads'
import { globals } from './utility/globals'
import { i18n } from './utility/i18n'
import { log } from './utility/log'
import { writeOutput } from './utility/replaceFile'
import { showErrorBox, showSaveDialog } from './windows/dialog'

const PICTURE_NAMES = new Map([
  ['image/png', () => `${i18n('image')}.png`],
  ['image/jpeg', () => `${i18n('image')}.jpg`],
])

/** Proposes names for pictures and diagrams, and tells the user of a file that could not be written. */
export function handleImageFileDownloads({ downloads }: Pick<Browser, 'downloads'>): void {
  downloads.onDownload(async (download) => {
    const { name, type, window } = download
    const proposal = PICTURE_NAMES.get(type.split(';')[0]!)?.() ?? name
    try {
      return await (hasSaveDialog ? download.save(proposal) : saveFile(download, proposal))
    } catch (error) {
      log.error(`A file of type ${type} could not be written. ${error}`)
      const advice = i18n(
        'The disk may be full, or you may not write to that folder. Save again, in another place.',
      )
      if (globals.uiEnabled) await showErrorBox(i18n('The file has not been saved.'), advice, window)
      return undefined
    }
  })
}

async function saveFile({ window, read }: Download, proposal: string): Promise<string | undefined> {
  const path = await showSaveDialog(proposal, window)
  if (path !== undefined) await writeOutput(path, await read())
  return path
}
