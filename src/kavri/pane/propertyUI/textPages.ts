import { group, item } from './cells'
import { TextAlignPropertyGroup, TextPropertyGroup } from './groups'
import { section } from './Section'

const text = { topic: 'Text', title: 'textPageTitle' } as const
const shrinkRow = { shrinkTextSelector: item('ShrinkTextSelector', { boundLabel: 'shrinkText' }) }

/** Text that shrinks to fit has no size of its own. */
const followShrinking = (parts: {
  textPropertyGroup: { textSizeSelector: { disabled: boolean } }
  shrinkTextSelector: { checked: boolean }
}) => {
  parts.textPropertyGroup.textSizeSelector.disabled = parts.shrinkTextSelector.checked
}

export const TextPropertyPage = section({ ...text, rows: [{ textPropertyGroup: group(TextPropertyGroup) }] })

export const TextBoxTextPropertyPage = section({
  ...text,
  rows: [{ textPropertyGroup: group(TextAlignPropertyGroup) }, shrinkRow],
  onChange: followShrinking,
})

export const ClosedShapeTextPropertyPage = section({
  ...text,
  rows: [{ textPropertyGroup: group(TextPropertyGroup) }, shrinkRow],
  onChange: followShrinking,
})

/** For lines: the text stands along the line, and may be its length. */
export const AxialTextPropertyPage = section({
  ...text,
  rows: [
    { textPropertyGroup: group(TextPropertyGroup) },
    {
      textPositionSelector: item('AxialTextPositionSelector'),
      showLengthSelector: item('ShowLengthSelector', { boundLabel: 'showLength', gap: 'wide' }),
    },
  ],
  onChange({ textPositionSelector, textPropertyGroup }) {
    textPositionSelector.disabled = textPropertyGroup.isTextSelectorEmpty()
  },
  afterWalk({ textPropertyGroup, showLengthSelector }, getters) {
    const showsLength = getters.some((getter) => {
      const agent = getter()
      return agent !== undefined && showLengthSelector.getShapeValue(agent) === true
    })
    textPropertyGroup.textSelector.disabled = showsLength
    if (getters.length < 2) return
    textPropertyGroup.disableTextControlSelectors(showsLength)
    textPropertyGroup.textSizeSelector.disabled = showsLength
  },
})

export const RectangleTextPropertyPage = ({ centerPositionValid = false } = {}) =>
  section({
    ...text,
    rows: [
      { textPropertyGroup: group(TextPropertyGroup) },
      { textPositionSelector: item('ClusterTextPositionSelector', { settings: { centerPositionValid } }) },
    ],
    onChange({ textPositionSelector, textPropertyGroup }) {
      textPositionSelector.disabled = textPropertyGroup.isTextSelectorEmpty()
    },
  })
