import { mkdirSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, parse } from 'node:path'
import type { Browser } from './runtime/browser'
import type { Download } from './runtime/downloads'
import { i18n } from './utility/i18n'
import { log } from './utility/log'
import { saveDiagram } from './windows/editorWindow'

const DIAGRAM = 'image/svg+xml'

const FILE_NAMES: Record<string, { name: string; extension: string }> = {
  'image/png': { name: 'image', extension: 'png' },
  'image/jpeg': { name: 'image', extension: 'jpg' },
  [DIAGRAM]: { name: 'diagram', extension: 'svg' },
}

/** Lets the user choose where pictures and diagrams go; other files go to the downloads folder. */
export function handleImageFileDownloads({ downloads }: Pick<Browser, 'downloads'>): void {
  downloads.onDownload(async (download) => {
    const type = download.type.split(';')[0]!
    const file = FILE_NAMES[type]
    if (!file) return keep(download)
    const save = () => download.save(`${i18n(file.name)}.${file.extension}`)
    await (type === DIAGRAM ? saveDiagram(download.window, save) : save())
  })
}

/** Writes the file beside those that are there already. */
function keep({ name, content }: Download): void {
  const folder = join(homedir(), 'Downloads')
  const { name: stem, ext } = parse(name || 'download')
  mkdirSync(folder, { recursive: true })
  for (let copy = 0; ; copy++) {
    const path = join(folder, copy === 0 ? stem + ext : `${stem} (${copy})${ext}`)
    try {
      writeFileSync(path, content, { flag: 'wx' })
      log.info(`Downloaded ${path}.`)
      return
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
    }
  }
}
