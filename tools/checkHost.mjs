// @ts-check
// Drives the real program over its pipes with every example diagram. Nothing here is ever skipped.
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PNG } from 'pngjs'
import { openDisplay } from './display.mjs'
import { root, setup } from './setup.mjs'

const examples = join(root, 'examples')
const shapesOf = (/** @type {string} */ file) => readFileSync(file, 'utf8').match(/kvr-agent="\w+"/g)

/** @typedef {{ id: string, description: string, inches: number[] }} Point */

/** The measured points in a diagram's text. @param {string} text @returns {Point[]} */
function pointsInFile(text) {
  const lists = text.match(/<(markers|triangnetmeaspts) .*?<\/\1>/gs) ?? []
  return (lists.join('').match(/<item [^>]*>/g) ?? []).map((item) => {
    const read = (/** @type {string} */ name) => new RegExp(` [ns]${name}="([^"]*)"`).exec(item)?.[1]
    const lengths = ['x', 'y', 'distance1', 'distance2'].flatMap((name) => read(name) ?? [])
    const id = read('markerId') ?? read('id') ?? ''
    return { id, description: read('description') ?? '', inches: lengths.map((one) => Math.round(+one)) }
  })
}

/** Those that the host was told, in feet. @param {string} json @returns {Point[]} */
function pointsInRecord(json) {
  const { xyMeasurements, triangulationMeasurements } = JSON.parse(json)
  const markers = xyMeasurements.flatMap((/** @type {{ markers?: object[] }} */ one) => one.markers ?? [])
  return [...markers, ...triangulationMeasurements.markerPoints].map((point) => {
    const lengths = [point.xDistance, point.yDistance, point.distance1, point.distance2]
    const inches = lengths.filter((feet) => feet !== undefined).map((feet) => Math.round(feet * 12))
    return { id: point.id, description: point.description, inches }
  })
}

/** @param {string} name @param {string} folder for the settings, and for what the program writes */
function check(name, folder) {
  const [diagram, picture, stored] = [join(examples, name), join(folder, `${name}.png`), join(folder, name)]
  const env = { ...process.env, XDG_CONFIG_HOME: folder, XDG_DATA_HOME: folder, APPDATA: folder }
  const args = [join(examples, 'host.mjs'), diagram, picture, stored]
  const host = spawnSync(process.execPath, args, { env, encoding: 'utf8', timeout: 180_000 })
  assert.equal(host.status, 0, `The host ended with ${host.status}.\n${host.stderr}`)

  const { width, height, data } = PNG.sync.read(readFileSync(picture))
  assert.deepEqual([width, height], [1600, 1200])
  const inked = data.filter((value, at) => at % 4 === 0 && value < 200).length / (width * height)
  assert.ok(inked > 0.002 && inked < 0.9, `The picture is blank: ${inked} of it is inked.`)
  const points = pointsInFile(readFileSync(diagram, 'utf8'))
  assert.ok(points.length > 0, `There are no measured points in ${name}.`)
  assert.deepEqual(pointsInRecord(host.stdout), points)
  assert.deepEqual(pointsInFile(readFileSync(stored, 'utf8')), points)
  assert.deepEqual(shapesOf(stored), shapesOf(diagram))
  console.log(`${name}: loaded, exported, stored; ${points.length} measured points.`)
}

await setup({ forTests: true })
const display = await openDisplay()
assert.ok(display || process.platform !== 'linux', 'There is no display.')
const folder = mkdtempSync(join(tmpdir(), 'host-check-'))
try {
  const diagrams = readdirSync(examples).filter((name) => name.endsWith('.svg'))
  assert.ok(diagrams.length > 0, 'There is no example diagram.')
  for (const name of diagrams) check(name, folder)
} finally {
  display?.kill()
  rmSync(folder, { recursive: true, force: true })
}
