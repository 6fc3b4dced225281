import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { join, relative } from 'node:path'
import { afterEach, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { home } from '../../test/settings.testing'
import { config } from '../utility/config'
import { appName } from '../utility/constants'
import type { onDisk } from '../utility/disk'
import { diskTasks } from '../utility/diskTasks'
import { globals } from '../utility/globals'
import { log } from '../utility/log'
import { dispose, initialize, setTemplateConfiguration } from './templateConfiguration'
import { closeTemplateDatabase } from './templateDatabaseManager'
import { builtInRoot } from './templateLocation'
import { handleServiceRequest } from './templateRequestHandler'

vi.mock('../utility/log', () => ({ log: { error: vi.fn(), info: vi.fn(), debug: vi.fn() } }))
/** On Windows only the system knows where they are: the tests write into none of the user's folders. */
vi.mock('../utility/paths', async (load) => ({
  ...(await load<typeof import('../utility/paths')>()),
  getDocumentsPath: () => join(home, 'Documents'),
}))
const share = vi.hoisted(() => ({ hangs: false }))
vi.mock('../utility/disk', () => ({
  onDisk: (async (signal, name, ...values) => {
    if (share.hangs) return new Promise<never>((_, reject) => signal.addEventListener('abort', reject))
    return (diskTasks[name] as (...values: unknown[]) => never)(...values)
  }) satisfies typeof onDisk,
}))

let folder: string

const use = (custom: boolean, location?: unknown, manage = true, mayBeAway = true) =>
  new Promise<void>((resolve, reject) =>
    setTemplateConfiguration(custom, location, manage, mayBeAway, resolve, reject),
  )

const ask = (path: string, method = 'GET', body?: unknown) =>
  handleServiceRequest(`service:/templates/${path}`, method, JSON.stringify(body))

const names = async (path = 'allgroups/en') =>
  JSON.parse((await ask(path)).body).map(({ name }: { name: string }) => name)

const template = (name: string, more = {}) => ({
  groupName: '',
  name,
  templateSvg: `<svg>${name}</svg>`,
  ...more,
})
const put = (file: string, record: object) => writeFileSync(join(folder, file), JSON.stringify(record))
const save = (record: object) => ask('template/en?file=true', 'POST', record)

/** As when the program is started again. */
async function restart(): Promise<void> {
  await dispose()
  closeTemplateDatabase()
  await initialize()
}

beforeAll(() => config.initialize())

beforeEach(() => {
  folder = mkdtempSync(join(home, 'shared'))
  globals.locale = 'en-US'
  vi.clearAllMocks()
})

afterEach(async () => {
  vi.useRealTimers()
  await dispose()
})

describe('the folder', () => {
  test('a fresh installation has the built-in templates, in English where its language has none', async () => {
    globals.locale = 'it-IT'
    await initialize()
    expect((await names()).length).toBeGreaterThanOrEqual(12)
    expect(log.info).toHaveBeenCalledWith('Built-in templates for it-IT are not available.')
    expect(log.error).not.toHaveBeenCalled()
    expect((await save(template('a'))).status).toBe(500)
    expect((await ask('template/en/roundabout', 'DELETE')).status).toBe(403)
  })

  test('the built-in files stay, even when their folder is named as a custom one', async () => {
    await use(true, join(builtInRoot, 'en-US'))
    expect((await ask('template/en/roundabout', 'DELETE')).status).toBe(403)
  })

  test('a relative folder is stored as an absolute one; without one it lies in the documents', async () => {
    await use(true, relative('.', folder))
    const stored = {
      custom: true,
      location: folder,
      enableManagement: true,
      successWhenLocationUnavailable: true,
    }
    expect(config.user.get('templates')).toEqual(stored)
    mkdirSync(join(home, 'Documents'))
    await use(true)
    expect(globals.templates?.location).toBe(join(home, 'Documents', appName, 'templates'))
    expect(config.user.get('templates')).toEqual({ custom: true, enableManagement: true })
  })

  test('what is no folder is refused with nothing stored, unless it may be away', async () => {
    const file = join(folder, 'file')
    writeFileSync(file, '')
    await use(false)
    await expect(use(true, 7)).rejects.toThrow('Template location invalid.')
    await expect(use(true, file, true, false)).rejects.toThrow(`unavailable: ${file} is not a directory.`)
    expect([config.user.get('templates'), globals.templates]).toEqual([{ custom: false }, { custom: false }])
    await use(true, file)
    expect(config.user.get('templates.location')).toBe(file)
    expect(globals.templates).toEqual({ custom: true, enableManagement: false })
    expect((await save(template('a'))).status).toBe(500)
  })

  test('with the folder away its templates are still listed and read, also after a restart', async () => {
    put('a.json', template('a'))
    await use(true, folder)
    renameSync(folder, `${folder}-away`)
    await restart()
    expect([await names(), (await ask('template/en/a')).body]).toEqual([['a'], '<svg>a</svg>'])
  })

  test('what colleagues do is seen within seconds; a folder that goes away takes nothing with it', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const nextScan = async () => {
      await vi.advanceTimersByTimeAsync(2000)
      // A change waits for the scan.
      await ask('template/en/none', 'DELETE')
    }
    put('a.json', template('a'))
    put('b.json', template('b'))
    await use(true, folder)
    rmSync(join(folder, 'a.json'))
    put('b.json', template('changed'))
    const copy = process.platform === 'win32' ? 'b #2.json' : 'b #2?.json'
    cpSync(join(folder, 'b.json'), join(folder, copy))
    await nextScan()
    const listed = JSON.parse((await ask('allgroups/en')).body)
    for (const { templateId } of listed)
      expect((await ask(`template/en/${templateId}`)).body).toBe('<svg>changed</svg>')
    renameSync(folder, `${folder}-away`)
    await nextScan()
    expect(await names()).toEqual(['changed', 'changed'])
  })

  test('broken and older files are logged, skipped and left alone', async () => {
    writeFileSync(join(folder, 'broken.json'), '{"name":')
    writeFileSync(join(folder, 'old.ujdt'), '')
    put('good.json', template('good'))
    await use(true, folder)
    expect([await names(), readdirSync(folder).length]).toEqual([['good'], 3])
    expect(vi.mocked(log.error).mock.calls.join()).toMatch(/old\.ujdt.*broken\.json/)
  })
})

describe('the store', () => {
  beforeEach(async () => {
    put(
      '1.json',
      template('Ramp 10', {
        groupName: 'On/Off',
        keywords: 'MERGE',
        location: { latitude: 0, longitude: 179.5 },
      }),
    )
    put('2.json', template('ramp 9', { groupName: 'On/Off', description: 'An exit' }))
    put('3.json', template('Bend', { source: join(home, 'victim'), templateId: '../victim' }))
    await use(true, folder)
  })

  test.each([
    ['allgroups/en', ['Bend', 'ramp 9', 'Ramp 10']],
    ['/allgroups//en/', ['Bend', 'ramp 9', 'Ramp 10']],
    ['allgroups/en?s=merge', ['Ramp 10']],
    ['group/en', ['Bend']],
    ['group/en/On%2FOff?s=EXIT', ['ramp 9']],
    // A degree of the equator is 111,195 m, also across the date line.
    ['location/en?latitude=0&longitude=-179.5&distance=111196', ['Ramp 10']],
    ['location/en?latitude=0&longitude=-179.5&distance=111194', []],
  ])('%s lists %j', async (path, expected) => {
    expect(await names(path)).toEqual(expected)
  })

  test('lists carry neither diagrams nor paths', async () => {
    expect(await ask('groups/en')).toEqual({ status: 200, type: 'application/json', body: '["","On/Off"]' })
    expect(JSON.parse((await ask('group/en')).body)).toEqual([
      { templateId: '3', groupName: '', name: 'Bend' },
    ])
  })

  test.each([
    ['GET', 'groups', undefined, 400],
    ['GET', 'groups/en/x', undefined, 400],
    ['GET', 'constructor/en', undefined, 400],
    ['GET', 'group/en/%zz', undefined, 500],
    ['GET', 'location/en?latitude=91&longitude=0', undefined, 400],
    ['GET', 'location/en?latitude=0', undefined, 400],
    ['get', 'template/en/none', undefined, 404],
    ['PUT', 'template/en', undefined, 405],
    ['POST', 'template/en', null, 400],
    ['POST', 'template/en', template(''), 400],
    ['POST', 'template/en', template('a', { templateSvg: '' }), 400],
    ['POST', 'template/en?file=true', template('a', { templateId: '../x' }), 409],
    ['POST', 'template/en?file=false', template('a', { description: null }), 200],
  ])('%s %s with %j is %i', async (method, path, body, status) => {
    expect((await ask(path, method, body)).status).toBe(status)
    expect(readdirSync(folder)).toHaveLength(status === 200 ? 4 : 3)
  })

  test('a template is one file in the folder, whatever its name or anybody says of its source', async () => {
    const victim = join(home, 'victim')
    writeFileSync(victim, 'mine')
    const { body: templateId } = await save(template('../../x', { source: victim }))
    await save(template('<b>x</b>', { templateId, source: victim }))
    expect(JSON.parse(readFileSync(join(folder, `${templateId}.json`), 'utf8'))).toEqual(
      template('<b>x</b>', { templateId }),
    )
    const answers = [await ask('template/en/3', 'DELETE'), await ask('template/en/3', 'DELETE')]
    expect(answers.map(({ body }) => body)).toEqual(['true', 'false'])
    expect(readdirSync(folder).sort()).toEqual(['1.json', '2.json', `${templateId}.json`].sort())
    expect(readFileSync(victim, 'utf8')).toBe('mine')
  })

  test('of two colleagues the later one is told that the template has changed, also before the next scan', async () => {
    const first = template('Main St', { keywords: 'bend' })
    const { body: templateId } = await save(first)
    const read = { ...first, description: null }
    const statuses: number[] = []
    const change = async (text: string, previous: object) => {
      const { status } = await save({ ...first, templateId, templateSvg: text, previous })
      statuses.push(status)
    }
    await change('<svg>1</svg>', read)
    await change('<svg>2</svg>', read)
    await change('<svg>3</svg>', { ...read, templateSvg: '<svg>1</svg>' })
    put(`${templateId}.json`, { ...first, templateId, name: 'Renamed elsewhere' })
    await change('<svg>4</svg>', { ...read, templateSvg: '<svg>3</svg>' })
    const seen = { ...read, templateSvg: '<svg>3</svg>' }
    statuses.push((await ask(`template/en/${templateId}`, 'DELETE', seen)).status)
    rmSync(join(folder, `${templateId}.json`))
    await change('<svg>5</svg>', read)
    expect(statuses).toEqual([200, 412, 200, 412, 412, 409])
    expect(readdirSync(folder)).toHaveLength(3)
  })

  test('on a share that hangs, a change is refused soon', async () => {
    share.hangs = true
    onTestFinished(() => void (share.hangs = false))
    const answers = await Promise.all([save(template('a')), ask('template/en/1', 'DELETE')])
    expect(answers.map(({ status }) => status)).toEqual([500, 500])
    expect(await names()).toHaveLength(3)
  })

  test('without management nothing changes; a write that fails says so', async () => {
    await use(true, folder, false)
    const answers = [
      await save(template('a')),
      await ask('template/en/1', 'DELETE'),
      await ask('template/en/x', 'DELETE'),
    ]
    expect(answers.map(({ status }) => status)).toEqual([403, 403, 200])
    await use(true, folder)
    renameSync(folder, `${folder}-away`)
    expect([(await save(template('a'))).status, (await ask('template/en/1', 'DELETE')).status]).toEqual([
      500, 500,
    ])
    expect(await names()).toHaveLength(3)
  })
})
