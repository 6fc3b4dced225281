import type { Refusal } from '../diagram/transactor/attributes'
import { kavri } from '../kavri'
import type { ShapeAgent } from '../shape/types'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import type { ValueWidget } from '../ui'
import { NumberField } from './NumberField'
import { NumberSpinner } from './NumberSpinner'

/** Answers the agent of a selected shape, or nothing once the shape is gone. */
export type ShapeGetter = () => ShapeAgent | undefined

export interface SelectorSettings<V> {
  /** From the value of a shape to that of the control: inches to feet, for example. */
  convertExternalValueToInternalValue?(value: unknown): V | null
  convertInternalValueToExternalValue?(value: V): unknown
  /** False: the control keeps what the user left in it when its own change reloads the page. */
  loopBackChanges?: boolean
}

/** What a control on a property page has besides its value. */
export interface ShapeValueSelector<V> {
  loopBackChanges: boolean
  /** The value of one shape, in document units. */
  getShapeValue(agent: ShapeAgent): unknown
  /** Writes a value, in document units, to all selected shapes: one call, one undo step. May answer a `Refusal`. */
  onUpdate(value: unknown): unknown
  /** Shows the value that all shapes share, or none, without writing it back; answers that value. */
  setSelectorValue(getters: readonly ShapeGetter[]): V | null
}

/** How a selector reads one shape and writes to all that are selected. */
export type ShapeLink = Pick<ShapeValueSelector<unknown>, 'getShapeValue' | 'onUpdate'>

/** Ties a control to the selected shapes. */
export function _MixinShapeValueSelector<V, Control extends ValueWidget<V>>(
  control: Control & ValueWidget<V>,
  link: ShapeLink,
  settings: SelectorSettings<V> = {},
): Control & ShapeValueSelector<V> {
  const toControl = settings.convertExternalValueToInternalValue ?? ((value) => (value ?? null) as V | null)
  const toShape = settings.convertInternalValueToExternalValue ?? ((value) => value)
  let loaded: readonly string[] = []
  let writing = false
  if (control instanceof NumberSpinner) control.stepsFromEmpty = false
  // A file that is written in that moment would lack it.
  control.own(subscribe(Topic.takeOverTyping, (isAsked) => isAsked && control.takeTyped()))
  control.own(
    subscribe(Topic.findTyping, (answer) => {
      if (control.isTyping && kavri.diagramManager.areShapesSelected() && isSelectionAmong(loaded))
        answer.isFound = true
    }),
  )

  const selector = Object.assign(control, {
    ...link,
    loopBackChanges: settings.loopBackChanges ?? true,

    setSelectorValue(getters: readonly ShapeGetter[]): V | null {
      if (writing && !selector.loopBackChanges) return control.value
      const agents = getters.flatMap((getter) => getter() ?? [])
      const ids = agents.map((agent) => agent.node.id)
      const common = commonValue(agents.map((agent) => toControl(selector.getShapeValue(agent))))
      // The same shapes with the same value: what is being typed stays.
      if (!isSame(ids, loaded) || !isSame(control.value, common)) control.set('value', common, false)
      loaded = ids
      return common
    },

    onChange(value: V | null): void {
      if (value === null || !isSelectionAmong(loaded)) return
      writing = true
      try {
        const refusal = selector.onUpdate(toShape(value)) as Refusal | undefined
        if (refusal && control instanceof NumberField) control.refuse(Number(value), refusal)
      } finally {
        writing = false
      }
    },
  })
  return selector
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

function commonValue<V>(values: readonly (V | null)[]): V | null {
  const [first = null, ...others] = values
  return others.every((value) => isSame(value, first)) ? first : null
}

/** A text finished late, by a click on another shape, mustn't reach that one. */
function isSelectionAmong(ids: readonly string[]): boolean {
  return kavri.diagramManager.getSelectedShapes().every((shape) => ids.includes(shape.id))
}
