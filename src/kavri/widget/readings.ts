import type { AttributeName } from '../shape/attributes'
import type { ShapeAgent } from '../shape/types'
import { TextBox } from '../ui'
import { _MixinShapeAttributeSelector, ask } from './adapters'

const coreOf = (agent: ShapeAgent) => (agent as { coreAgent?: ShapeAgent }).coreAgent

/** A value of the picture inside the shape. */
export const coreValue = (operation: string) => (agent: ShapeAgent) => ask(coreOf(agent) ?? agent, operation)

/** Latitude or longitude: the picture knows it, or else the shape itself. */
export const location = (operation: string) => (agent: ShapeAgent) => {
  const core = coreOf(agent)
  return ask(core && operation in core ? core : agent, operation)
}

/** Carries an attribute to its page without being seen. */
export const hiddenText = (attributeName: AttributeName) => () => {
  const box = new TextBox()
  box.visible = false
  return _MixinShapeAttributeSelector(box, attributeName, {
    convertExternalValueToInternalValue: (value) => String(value ?? ''),
  })
}
