import type { ValueWidget } from '../ui'

/** A control whose text is read only when the user has finished it. */
interface TypedControl<V> extends ValueWidget<V> {
  readonly isEdited: boolean
  readTyped(): V | null
}

/**
 * Takes over what was typed when the field loses the focus, or on Enter: only a value, and only when
 * it is another one, so that passing through a field never makes an undo step. Answers what does it at
 * any other time.
 */
export function _MixinSetBlurValue<V>(field: TypedControl<V>): () => void {
  const commit = () => {
    const typed = field.readTyped()
    if (field.isEdited && typed !== null && typed !== field.value) field.value = typed
  }
  field.listen(field.control, 'blur', commit)
  field.listen<KeyboardEvent>(field.control, 'keydown', ({ key }) => key === 'Enter' && commit())
  return commit
}
