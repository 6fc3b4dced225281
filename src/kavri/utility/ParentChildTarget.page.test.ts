import { expect, test, vi } from 'vitest'
import { ParentChildTarget } from './ParentChildTarget'

test('erasing a diagram forgets the targets of its shapes only', () => {
  document.body.innerHTML = '<svg><g id="old"/><g id="kept"/></svg>'
  const [old, kept] = [...document.querySelectorAll('g')].map(
    (node) => new ParentChildTarget(node, { accept: ['symbol'] }),
  )
  const ends = [old!, kept!].map((target) => vi.spyOn(target, 'destroy'))
  old!.node.remove()
  ParentChildTarget.gcDropTargets()
  ParentChildTarget.gcDropTargets()
  expect(ends.map(({ mock }) => mock.calls.length)).toEqual([1, 0])
})
