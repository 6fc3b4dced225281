import { expect, test } from 'vitest'
import { compose, hasMixin, mixin } from './mixin'

class Base {
  constructor(readonly node: SVGElement) {}
  name() {
    return 'base'
  }
}

interface WithText {
  text(): string
}

const Text = mixin<WithText, Base>([], (Below) => {
  abstract class Mixed extends Below {
    text() {
      return 'text'
    }
    override name() {
      return `text(${super.name()})`
    }
  }
  return Mixed
})

interface WithLabel extends WithText {
  label: string
}

const Label = mixin<WithLabel, Base & WithText>([Text], (Below) => {
  abstract class Mixed extends Below {
    label = this.text()
    override name() {
      return `label(${super.name()})`
    }
  }
  return Mixed
})

const Evidence = mixin<{ evidence(): string }, Base & WithText>([Text], (Below) => {
  abstract class Mixed extends Below {
    evidence() {
      return this.text()
    }
    override name() {
      return `evidence(${super.name()})`
    }
  }
  return Mixed
})

class Shape extends compose(Base, Label) {
  override name() {
    return `shape(${super.name()})`
  }
}

class Derived extends compose(Shape, Text, Evidence, Label) {
  override text() {
    return `derived ${super.text()}`
  }
}

const node = {} as SVGElement

test('the last mixin wins, what it needs lies below it, and each is in only once', () => {
  expect(new Shape(node).name()).toBe('shape(label(text(base)))')
  const derived = new Derived(node)
  expect(derived.name()).toBe('evidence(shape(label(text(base))))')
  expect([derived.evidence(), derived.label]).toEqual(['derived text', 'derived text'])
})

test('an agent can be asked for a mixin', () => {
  const agent: Base = new Shape(node)
  expect(hasMixin(agent, Label) && agent.label).toBe('text')
  expect(hasMixin(agent, Evidence)).toBe(false)
})
