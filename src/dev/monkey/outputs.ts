import { vi } from 'vitest'
import type { DiagramEditorWeb } from '../../kavri/DiagramEditorWeb'
import { withoutNamespaces } from '../../kavri/diagram/steady.testing'
import { kavri } from '../../kavri/kavri'
import { id } from '../../kavri/tenum'
import { key } from './input'

export async function stored(given = {}): Promise<string> {
  return new Promise((resolve, reject) => {
    const options = kavri.diagramManager.parseOutputOptions(given)
    if (options instanceof Error) reject(options)
    else kavri.diagramManager.diagramStore(options, (text) => resolve(withoutFrame(text)), reject)
  })
}

const ATTRIBUTE = / [\w:]+="[^"]*"/g

/** What is redone may write the same metadata in another order. */
const inOrder = (text: string) =>
  text.replace(/(?<=<metadata)( [\w:]+="[^"]*")+/g, (all) => all.match(ATTRIBUTE)!.sort().join(''))

/**
 * The frame around the drawing depends on how exactly the page measures texts at the present zoom; so does its map.
 * Whether measurements go with it is a setting, which no undo takes back.
 */
export function withoutFrame(text: string): string {
  return inOrder(withoutNamespaces(text))
    .replace(/(<g [^>]*kvr-agent="measurementLayer"[^>]*) display="none"/, '$1')
    .replace(/ viewBox="[^"]*"/, '')
    .replace(/<clipPath[\s\S]*?<\/clipPath>/, '')
    .replace(/diagram-clipPath-\d+/g, '')
    .replace(/<g [^>]*kvr-role="map"[\s\S]*?<\/g>/, '')
}

export const storedFor = (editor: DiagramEditorWeb) =>
  new Promise<string>((resolve, reject) => editor.store({}, (text) => resolve(text!), reject))

export async function load(editor: DiagramEditorWeb, text: string): Promise<void> {
  await new Promise((resolve, reject) => editor.load(text, resolve, reject))
}

export async function lookAtPrintWindow(editor: DiagramEditorWeb): Promise<void> {
  editor.executeCommand('printDiagram')
  const dialog = () => document.getElementById(id.printOptionsDialog)
  await vi.waitUntil(() => dialog()?.contains(document.activeElement), 60_000)
  await key('Escape')
  // Whoever pressed its buttons later would wait for the browser's own window.
  await vi.waitUntil(() => !dialog()!.checkVisibility(), 60_000)
}

/** Ways in which a diagram leaves the editor, and the text that did. */
export const outputs: Readonly<Record<string, (editor: DiagramEditorWeb) => Promise<string>>> = {
  store: storedFor,
  async save(editor) {
    const givesFile = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
    try {
      editor.executeCommand('saveDiagram')
      await vi.waitUntil(() => givesFile.mock.calls.length, 60_000)
      return (await fetch((givesFile.mock.contexts[0] as HTMLAnchorElement).href)).text()
    } finally {
      givesFile.mockRestore()
    }
  },
  async print(editor) {
    await lookAtPrintWindow(editor)
    return storedFor(editor)
  },
  async load(editor) {
    await load(editor, await storedFor(editor))
    return storedFor(editor)
  },
}

export function firstDifference(expected: string, found: string): string {
  const at = Array.from(expected).findIndex((letter, index) => letter !== found[index])
  const around = (text: string) => text.slice(Math.max(0, at - 200), at + 100)
  return `expected …${around(expected)}…\nfound …${around(found)}…`
}
