// @ts-check
// Installs what `npm start` and `npm test` need and is missing. Runs before any package is there.
import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, readdirSync, readFileSync, renameSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findBrowser } from './browser.mjs'
import { FORMER, inTurn, removeFolder, share } from './built.mjs'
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
/** Milliseconds. */
const LONGEST_SCAN = 10_000
/** What npm reads. */
const ORDERS = ['package.json', 'package-lock.json', '.npmrc']

const cache = join(root, '.cache')

/** The former ones go on until the new ones are there: without a network, or when it is interrupted. */
const installPackages = () =>
  inTurn(cache, async (folder) => {
    bringBack()
    // Somebody who has started the program, too, was quicker.
    if (packagesAreCurrent()) return true
    for (const file of ORDERS) copyOrder(file, folder)
    // Without a network it would wait for more than a minute.
    const patience = '--fetch-retry-mintimeout=1000 --fetch-retry-maxtimeout=5000'
    const command = `npm ci --no-audit --no-fund ${patience}`
    // On Windows npm is a batch file, which only a shell can start.
    const npm = spawnSync(command, { cwd: folder, stdio: 'inherit', shell: true })
    if (npm.status !== 0) return false
    const made = join(folder, 'node_modules')
    share(made)
    exchangePackages(made)
    return true
  })

/** @param {string} file @param {string} folder */
function copyOrder(file, folder) {
  try {
    copyFileSync(join(root, file), join(folder, file))
  } catch (error) {
    // Its owner may have closed it to others: npm goes on without it, too.
    if (file !== '.npmrc') throw error
  }
}

/** Who was ended between the two moves has left no packages but the former ones. */
function bringBack() {
  const names = readdirSync(cache).filter((name) => name.startsWith(FORMER))
  for (const name of names.sort().reverse()) {
    const former = join(cache, name)
    if (existsSync(packages)) removeFolder(former)
    else moveFolder(former, packages)
  }
}

/** @param {string} made the new ones */
function exchangePackages(made) {
  const former = join(cache, `${FORMER}${Date.now()}`)
  if (existsSync(packages)) moveFolder(packages, former)
  try {
    moveFolder(made, packages)
  } catch (error) {
    if (existsSync(former)) moveFolder(former, packages)
    throw error
  }
  removeFolder(former)
}

/**
 * Windows moves no folder in which anybody has a file open, as virus scanners have new ones.
 * @param {string} from @param {string} to
 */
function moveFolder(from, to) {
  for (const end = Date.now() + LONGEST_SCAN; ; ) {
    try {
      renameSync(from, to)
      return
    } catch (error) {
      if (process.platform !== 'win32' || Date.now() > end) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 100)
    }
  }
}

/** Whether there are packages, be they of another version. */
export const hasPackages = () => existsSync(installed)

/** @returns whether those of this version are there */
export async function providePackages() {
  try {
    return packagesAreCurrent() || (await installPackages())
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
export async function setup({ forTests = false } = {}) {
  if (!(await providePackages())) {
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

if (process.argv[1] === fileURLToPath(import.meta.url)) await setup()
