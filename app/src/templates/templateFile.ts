import { createHash, randomUUID } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { readdir, readFile, stat } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { removeFile, replaceWhenFree } from '../utility/replaceFile'
import { areSameTemplates, parseTemplateRecord, type TemplateRecord } from './templateRecord'

// What is done in the folder of the templates. Other modules ask for it by way of `utility/diskTasks.ts`.

const EXTENSION = /\.json$/i
const OLDER_TEMPLATE = /\.(ujdt|ruv|qlo|wyt|pxa|ikr|hvd|ozn)$/i

/** A template's file as it was last seen. */
export interface Source {
  path: string
  /** Changes with the file's contents. */
  stamp: string
}

export const isOlder = ({ path }: Source) => OLDER_TEMPLATE.test(path)

export const digestOf = (text: string) => createHash('sha1').update(text).digest('hex')

/** The file's name is the id, so a copied file is a template of its own. Ids stand unescaped in addresses. */
export function idOf(path: string): string {
  const name = basename(path)
  return /^[\w-]+\.json$/.test(name) ? name.replace(EXTENSION, '') : digestOf(name)
}

async function sourceAt(path: string): Promise<Source> {
  const { mtimeMs, size, ino } = await stat(path)
  return { path, stamp: `${mtimeMs} ${size} ${ino}` }
}

/** The stamp of a file that can't be looked at is empty. */
export async function list(folder: string): Promise<Source[]> {
  const names = (await readdir(folder)).filter((name) => !name.startsWith('.'))
  return Promise.all(
    names
      .filter((name) => EXTENSION.test(name) || OLDER_TEMPLATE.test(name))
      .map((name) => join(folder, name))
      .map((path) => sourceAt(path).catch(() => ({ path, stamp: '' }))),
  )
}

/** Nothing for a file that somebody else has removed or spoilt. A folder that is away is a failure. */
export async function read(path: string): Promise<TemplateRecord | undefined> {
  await stat(join(path, '..'))
  const text = await readFile(path, 'utf8').catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') throw error
    return ''
  })
  return parseTemplateRecord(text)
}

/** What can't be read gives its error. */
export const readAll = (paths: string[]) =>
  Promise.all(paths.map((path) => read(path).catch((error: Error) => error)))

/** @param id one that the store has generated before */
export function create(record: TemplateRecord, folder: string, id: string = randomUUID()): Promise<Source> {
  return update(record, join(folder, `${id}.json`))
}

/** @param previous is the only template that may be replaced, where it is given */
export async function update(
  record: TemplateRecord,
  path: string,
  previous?: TemplateRecord,
): Promise<Source> {
  let isStill = true
  // On a slow share a colleague may save the same template meanwhile.
  const mayReplace = () => (isStill = !previous || isSame(path, previous))
  const text = `${JSON.stringify({ ...record, templateId: idOf(path) }, null, 2)}\n`
  await replaceWhenFree(path, text, { mayReplace })
  if (!isStill) throw new Error(`${path} has been changed meanwhile.`)
  return sourceAt(path)
}

function isSame(path: string, previous: TemplateRecord): boolean {
  const present = existsSync(path) && parseTemplateRecord(readFileSync(path, 'utf8'))
  return !!present && areSameTemplates(present, previous)
}

/** A folder that is away is a failure; a file that somebody else has removed is none. */
export async function remove(path: string): Promise<void> {
  await stat(join(path, '..'))
  await removeFile(path)
}
