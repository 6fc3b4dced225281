// @ts-check
// Installs what `npm start` and `npm test` need and is missing. Runs before any package is there.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findBrowser } from './browser.mjs'
import { showMessage } from './message.mjs'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')

/**
 * @param {string} command
 * @param {string[]} args
 */
function run(command, args) {
  return spawnSync(command, args, { cwd: root, stdio: 'inherit' }).status ?? 1
}

/**
 * Without npm and a shell, which would take apart what holds blanks on Windows.
 * @param {string} path of a package's script @param {string[]} args
 */
export const runScript = (path, args) => run(process.execPath, [join(root, 'node_modules', path), ...args])

/** On Windows npm is a batch file, which only a shell can start. */
const installPackages = () =>
  spawnSync('npm ci --no-audit --no-fund', { cwd: root, stdio: 'inherit', shell: true }).status === 0

function packagesAreCurrent() {
  const installed = join(root, 'node_modules/.package-lock.json')
  if (!existsSync(installed)) return false
  const wanted = JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8')).packages
  const present = JSON.parse(readFileSync(installed, 'utf8')).packages
  return Object.entries(wanted).every(
    ([path, entry]) => path === '' || entry.optional || present[path]?.version === entry.version,
  )
}

/** @param {string[]} packages */
function aptInstall(packages) {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return
  console.log(`Installing ${packages.join(', ')} …`)
  run('apt-get', ['update', '-qq'])
  run('env', ['DEBIAN_FRONTEND=noninteractive', 'apt-get', 'install', '-y', '-qq', ...packages])
}

function hasMetricFonts() {
  if (process.platform !== 'linux') return true
  const found = spawnSync('fc-list', ['Liberation Sans'], { encoding: 'utf8' })
  return found.status === 0 && found.stdout.trim() !== ''
}

/** The tests that open real windows need a display of their own. */
function hasVirtualDisplay() {
  return process.platform !== 'linux' || spawnSync('which', ['Xvfb']).status === 0
}

/** @param {{ forTests?: boolean }} [options] */
export function setup({ forTests = false } = {}) {
  if (!packagesAreCurrent() && !installPackages()) {
    console.error('The packages could not be installed. Check the network and run `npm ci`.')
    process.exit(1)
  }
  const missing = [
    ...(findBrowser() ? [] : ['chromium']),
    ...(hasMetricFonts() ? [] : ['fonts-liberation', 'fontconfig']),
    ...(forTests && !hasVirtualDisplay() ? ['xvfb'] : []),
  ]
  if (missing.length > 0) aptInstall(missing)
  if (!hasMetricFonts())
    console.warn(
      'Install the Liberation fonts (package fonts-liberation): without them texts come out wider.',
    )
  if (!findBrowser()) {
    const advice = 'Install Chromium, Chrome or Edge, or name one in the KAVRI_BROWSER setting.'
    console.error(`No browser was found. ${advice}`)
    showMessage('No browser was found.', advice)
    process.exit(1)
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url)) setup()
