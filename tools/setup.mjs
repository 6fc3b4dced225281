// @ts-check
// Installs what `npm start` and `npm test` need and is missing. Runs before any package is there.
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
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

const packages = join(root, 'node_modules')
/** npm writes it last. */
const installed = join(packages, '.package-lock.json')
/** Those of the former version, while npm clears their folder and fetches new ones. */
const formerPackages = join(root, '.cache/node_modules')

/** Without a network the former ones stay, and what was built with them still runs. */
function installPackages() {
  // Else an installation was interrupted, and they are there already.
  if (hasPackages()) {
    rmSync(formerPackages, { recursive: true, force: true })
    mkdirSync(dirname(formerPackages), { recursive: true })
    renameSync(packages, formerPackages)
  }
  // Without a network it would wait for more than a minute.
  const patience = '--fetch-retry-mintimeout=1000 --fetch-retry-maxtimeout=5000'
  const command = `npm ci --no-audit --no-fund ${patience}`
  // On Windows npm is a batch file, which only a shell can start.
  const npm = spawnSync(command, { cwd: root, stdio: 'inherit', shell: true })
  const isDone = npm.status === 0
  if (!isDone && existsSync(formerPackages)) {
    rmSync(packages, { recursive: true, force: true })
    renameSync(formerPackages, packages)
  }
  rmSync(formerPackages, { recursive: true, force: true })
  return isDone
}

/** Whether there are packages, be they of another version. */
export const hasPackages = () => existsSync(installed)

/** @returns whether those of this version are there */
export function providePackages() {
  try {
    return packagesAreCurrent() || installPackages()
  } catch (error) {
    // Nothing can be written here.
    console.error(`${error}`)
    return false
  }
}

function packagesAreCurrent() {
  if (!hasPackages()) return false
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
  if (!providePackages()) {
    console.error('The packages could not be installed. Check the network and run `npm ci`.')
    process.exit(1)
  }
  provideBrowser(forTests)
}

/** @param {boolean} [forTests] */
export function provideBrowser(forTests = false) {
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
