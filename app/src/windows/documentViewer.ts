import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Bounds, ShellWindow } from '../runtime/shellWindow'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { appFolder } from '../utility/paths'
import { centreOn, fitOnto, nearestDisplay } from './geometry'
import { getPageStart } from './pageStart'
import { singleWindow } from './singleWindow'
import { getSession } from './window'

const SIZE = { width: 1024, height: 768 }

/**
 * A window that shows a document of the program. It stands apart from the others: options don't concern it.
 * @param name for the log
 * @param getPath gives the document's file in the program's folder
 */
export function documentViewer(name: string, title: string, getPath: () => string): () => Promise<void> {
  return singleWindow(async () => {
    const window = await openViewer({ title: i18n(title), path: `/app/${getPath()}` })
    log.debug(`${name} window created.`)
    window.on('closed', () => log.debug(`${name} window closing.`))
    window.on('navigationBlocked', () => log.info('will-navigate blocked'))
    return window
  })
}

/** Some offices forbid their browser to print documents: their pages are shown instead. */
export const firstThere = (...paths: string[]) =>
  paths.find((path) => existsSync(join(appFolder, path))) ?? paths[0]!

async function openViewer(data: { title: string; path: string }): Promise<ShellWindow> {
  const session = getSession()
  const pointer = await session.getPointer()
  const displays = await session.getDisplays()
  const place: Bounds = { x: 0, y: 0, ...pointer, width: 1, height: 1 }
  return session.openWindow({
    path: '/app/dist/pages/documentViewer.page.html',
    bounds: fitOnto(centreOn(nearestDisplay(place, displays)!, SIZE), displays),
    appearsDrawn: true,
    start: getPageStart(data),
  })
}
