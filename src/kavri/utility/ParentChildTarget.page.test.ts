import { expect, test } from 'vitest'
import { ParentChildTarget } from './ParentChildTarget'

test('erasing a diagram forgets the targets of its shapes only', () => {
  document.body.innerHTML = '<svg><g id="old"/><g id="kept"/></svg>'
  const [old, kept] = [...document.querySelectorAll('g')].map(
    (node) => new ParentChildTarget(node, { accept: ['symbol'] }),
  )
  old!.node.remove()
  ParentChildTarget.gcDropTargets()
  expect(ParentChildTarget.dropTargets).toEqual([kept])
})
