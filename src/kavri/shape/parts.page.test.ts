/*
 * Checks how derived children are matched by role, placed and dropped over two successive calls on
 * one host.
 */
import { expect, test } from 'vitest'
import { createSvgElement } from '../utility/UtilitySvg'
import { type DerivedPart, reconcileParts } from './parts'

test('parts that exist stay, new ones follow those named before them, and dropped ones go', () => {
  const host = createSvgElement('g')
  host.innerHTML = '<rect kvr-role="core"/><path kvr-role="fill" d="M0,0"/><g kvr-role="text"/>'
  const [core, fill, text] = host.children
  const mark: DerivedPart = { tag: 'path' }
  const parts = reconcileParts(host, { fill: { tag: 'path', attributes: { d: 'M1,1' } }, mark, end: mark })
  expect([...host.children]).toEqual([core, fill, parts.mark, parts.end, text])
  expect(fill.getAttribute('d')).toBe('M1,1')
  // With fill gone, the new line has no part before it to follow and comes last, even after text;
  // end keeps its element and its place.
  reconcileParts(host, { fill: undefined, mark: { tag: 'line' }, end: mark })
  expect(Array.from(host.children, (child) => child.localName)).toEqual(['rect', 'path', 'g', 'line'])
})
