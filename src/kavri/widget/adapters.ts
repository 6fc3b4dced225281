import { kavri } from '../kavri'
import { type AttributeName, readAttribute } from '../shape/attributes'
import type { ShapeAgent } from '../shape/types'
import type { ValueWidget } from '../ui'
import {
  _MixinShapeValueSelector,
  type SelectorSettings,
  type ShapeLink,
  type ShapeValueSelector,
} from './_MixinShapeValueSelector'

/** Shapes have only the operations that make sense for them; one without shows no value. */
export function ask(agent: ShapeAgent, operation: string, ...args: unknown[]): unknown {
  const method: unknown = Reflect.get(agent, operation)
  return typeof method === 'function' ? method.apply(agent, args) : undefined
}

/** An attribute of the shapes, such as "LineWidth" with its `getLineWidth`. */
export const attribute = (attributeName: AttributeName): ShapeLink => ({
  getShapeValue: (agent) => readAttribute(agent, attributeName),
  // The control that is tied to it speaks its type.
  onUpdate: (value) =>
    kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never }),
})

/** A dimension of the shapes, such as "width". */
export const dimension = (dimensionName: string): ShapeLink => ({
  getShapeValue: (agent) => ask(agent, 'getDimension', dimensionName),
  onUpdate: (value) => kavri.transactor.changeDimensionSelectedShapes({ dimensionName, value }),
})

/** An attribute of the selected part of each shape. */
export const component = (attributeName: AttributeName): ShapeLink => ({
  getShapeValue: (agent) => ask(agent, 'getSelectedComponentAttribute', attributeName),
  onUpdate: (value) =>
    kavri.transactor.changeAttributeSelectedComponents({ attributeName, value: value as never }),
})

/** Ties a control to an attribute of the selected shapes; `onUpdate` may be replaced afterwards. */
export function _MixinShapeAttributeSelector<V, Control extends ValueWidget<V>>(
  control: Control & ValueWidget<V>,
  attributeName: AttributeName,
  settings?: SelectorSettings<V>,
): Control & ShapeValueSelector<V> {
  return _MixinShapeValueSelector(control, attribute(attributeName), settings)
}
