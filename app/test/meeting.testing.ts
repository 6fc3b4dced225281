import { mkdirSync } from 'node:fs'
import { findBrowser, findSnapFolder } from '../../tools/browser.mjs'

// Ubuntu's browser has a temporary folder of its own: program, browser and tests meet in one that all of them see.
// Import before the settings, whose folders lie there.
const meeting = findSnapFolder(findBrowser() ?? '')
if (meeting) {
  mkdirSync(meeting, { recursive: true })
  process.env['TMPDIR'] = meeting
}
