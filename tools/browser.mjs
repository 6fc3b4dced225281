// @ts-check
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'chrome',
  'msedge',
]

/** @returns {string[]} places where installers put a browser without adding it to PATH */
function usualPlaces() {
  if (process.platform === 'win32') {
    const roots = [process.env['ProgramFiles(x86)'], process.env.ProgramFiles, process.env.LOCALAPPDATA]
    return roots
      .filter((root) => root !== undefined)
      .flatMap((root) => [
        join(root, 'Microsoft/Edge/Application/msedge.exe'),
        join(root, 'Google/Chrome/Application/chrome.exe'),
      ])
  }
  if (process.platform === 'darwin')
    return ['Google Chrome', 'Microsoft Edge', 'Chromium'].map(
      (name) => `/Applications/${name}.app/Contents/MacOS/${name}`,
    )
  return ['/usr/bin/chromium', '/snap/bin/chromium', '/opt/google/chrome/chrome']
}

/**
 * The browser that shows the editor: the one named by KAVRI_BROWSER, else the first found.
 * @returns {string | undefined}
 */
export function findBrowser() {
  const chosen = process.env.KAVRI_BROWSER
  if (chosen) return chosen
  const suffix = process.platform === 'win32' ? '.exe' : ''
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .filter((folder) => folder !== '')
    .flatMap((folder) => NAMES.map((name) => join(folder, name + suffix)))
  return [...onPath, ...usualPlaces()].find((path) => existsSync(path))
}
