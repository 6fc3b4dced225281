import type { ShapeAgent } from '../../shape/types'
import { autoTextSize, clusterTextPosition, kvrMeta, TransparentColor } from '../../tenum'
import { Measurement } from '../../utility/Measurement'
import type { ShapeGetter } from '../../widget/_MixinShapeValueSelector'
import type { MeasurementSpinner } from '../../widget/MeasurementSpinner'
import { item, wholeRow } from './cells'
import { type PartsOf, section } from './Section'

export const agentsOf = (getters: readonly ShapeGetter[]): ShapeAgent[] =>
  getters.flatMap((getter) => getter() ?? [])

export const ColorTransparencyPropertyGroup = section({
  rows: [
    {
      shapeFillColorSelector: item('FillColorSelector', { label: 'shapeFillColorSelector' }),
      shapeTransparencySelector: item('TransparencySelector', {
        label: 'shapeTransparencySelector',
        labelId: 'kvr-transparency-label',
        gap: 'wide',
      }),
    },
  ],
  onChange(parts) {
    parts.shapeTransparencySelector.visible = parts.shapeFillColorSelector.value !== TransparentColor
  },
})

/** `minLineWidth` in inches. */
export const LineStylePropertyGroup = ({ minLineWidth }: { minLineWidth?: number } = {}) =>
  section({
    rows: [
      {
        linePatternSelector: item('LinePatternSelector', { label: 'linePattern' }),
        lineWidthSelector: item('LineWidthSelector', {
          label: 'lineWidth',
          gap: 'small',
          settings: { min: minLineWidth },
        }),
        strokeColorSelector: item('StrokeColorSelector', { gap: 'small' }),
      },
    ],
    api: ({ lineWidthSelector }) => ({ getLineWidth: () => lineWidthSelector.value }),
  })

/** An arrowhead is at least three times as wide as its line. */
const arrowheads = ({ terminatorWidthSelector }: { terminatorWidthSelector: MeasurementSpinner }) => ({
  setLineWidth(width: number | null) {
    if (width === null) return
    const { max } = terminatorWidthSelector.constraints
    terminatorWidthSelector.constraints = { min: Measurement.round(3 * width), max }
  },
})

const terminatorWidthSelector = item('TerminatorWidthSelector', { label: 'terminatorWidth', gap: 'small' })

export const LineTerminationPropertyGroup = section({
  rows: [
    {
      terminatorTypeSelector: item('TerminatorTypeSelector', { label: 'terminators' }),
      terminatorStyleSelector: item('TerminatorStyleSelector', { gap: 'small' }),
      terminatorWidthSelector,
    },
  ],
  api: arrowheads,
})

export const ArticulatingTerminationPropertyGroup = section({
  rows: [
    {
      terminatorStyleSelector: item('TerminatorStyleSelectorArticulating', { label: 'arrow' }),
      terminatorWidthSelector,
    },
  ],
  api: arrowheads,
})

export const CalloutTerminationPropertyGroup = section({
  rows: [
    {
      terminatorStyleSelector: item('TerminatorStyleSelectorCallout', { label: 'arrow' }),
      terminatorWidthSelector,
    },
  ],
  api: arrowheads,
})

const textRow = { textSelector: item('TextSelector') }
const fontRow = {
  textSizeSelector: item('TextSizeSelector', { label: 'size' }),
  textBoldSelector: item('TextBoldSelector', { gap: 'small' }),
  textItalicSelector: item('TextItalicSelector'),
  textUnderlineSelector: item('TextUnderlineSelector'),
  textColorSelector: item('TextColorSelector', { gap: 'small' }),
}
const autoNumberRow = {
  autoNumberSelectorGroup: wholeRow({ hidden: true }),
  autoNumberSelector: item('AutoNumberSelector', { boundLabel: 'autoNumber' }),
}

type TextParts = PartsOf<readonly [typeof textRow, typeof fontRow, typeof autoNumberRow]>

const disableTextControls = (parts: TextParts, disabled: boolean) => {
  parts.textColorSelector.disabled = disabled
  parts.textBoldSelector.disabled = disabled
  parts.textItalicSelector.disabled = disabled
}

const sizesItsText = (agent: ShapeAgent) => {
  const rule = agent.getMetadata(kvrMeta.autoTextSize)
  return rule === autoTextSize.full || rule === autoTextSize.shrink
}

/** What can be set of a text depends on there being one, and on who decides about its size. */
function followText(parts: TextParts, getters: readonly ShapeGetter[]): void {
  const agents = agentsOf(getters)
  const [only] = agents
  if (agents.length === 1 && only) {
    const isEmpty = parts.textSelector.value === ''
    const isCentered = only.getMetadata(kvrMeta.textPosn) === clusterTextPosition.centerPosition
    parts.textSizeSelector.disabled = (sizesItsText(only) && isCentered) || isEmpty
    disableTextControls(parts, isEmpty)
  } else {
    const haveText = agents.every((agent) => parts.textSelector.getShapeValue(agent))
    disableTextControls(parts, !haveText)
  }
  if (agents.length && agents.every((agent) => agent.canAutoNumber())) {
    parts.autoNumberSelectorGroup.visible = true
  }
}

const textApi = (parts: TextParts) => ({
  isTextSelectorEmpty: () => parts.textSelector.value === '',
  disableTextControlSelectors: (disabled: boolean) => disableTextControls(parts, disabled),
})

export const TextPropertyGroup = section({
  rows: [textRow, fontRow, autoNumberRow],
  api: textApi,
  afterWalk: followText,
})

export const TextAlignPropertyGroup = section({
  rows: [
    textRow,
    fontRow,
    {
      textHorizAlignSelector: item('TextHorizontalAlignSelector', { label: 'alignment' }),
      textVertAlignSelector: item('TextVerticalAlignSelector'),
    },
    autoNumberRow,
  ],
  api: textApi,
  onChange(parts) {
    disableAlignment(parts, parts.autoNumberSelector.checked)
  },
  afterWalk(parts, getters) {
    followText(parts, getters)
    const agents = agentsOf(getters)
    if (agents.length === 1 && sizesItsText(agents[0]!)) disableAlignment(parts, true)
  },
})

interface AlignmentParts {
  textHorizAlignSelector: { disabled: boolean }
  textVertAlignSelector: { disabled: boolean }
}

function disableAlignment(parts: AlignmentParts, disabled: boolean): void {
  parts.textHorizAlignSelector.disabled = disabled
  parts.textVertAlignSelector.disabled = disabled
}
