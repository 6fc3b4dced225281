import { type CoreText, group, item, wholeRow } from './cells'
import {
  CalloutTerminationPropertyGroup,
  ColorTransparencyPropertyGroup,
  LineStylePropertyGroup,
  LineTerminationPropertyGroup,
} from './groups'
import { type PartsOf, section } from './Section'

const style = { topic: 'Style', title: 'stylePageTitle' } as const

interface LineAndArrow {
  lineStylePropertyGroup: { getLineWidth(): number | null }
  lineTerminationPropertyGroup: { setLineWidth(width: number | null): void }
}

const fitArrowToLine = (parts: LineAndArrow) =>
  parts.lineTerminationPropertyGroup.setLineWidth(parts.lineStylePropertyGroup.getLineWidth())

export const PrimaryColorStylePropertyPage = section({
  ...style,
  keepsTab: true,
  rows: [{ shapePrimaryColorSelector: item('PrimaryColorSelector', { label: 'color' }) }],
})

/** Also the page of longer paths. */
export const LineStylePropertyPage = section({
  ...style,
  rows: [
    { lineStylePropertyGroup: group(LineStylePropertyGroup()) },
    { lineTerminationPropertyGroup: group(LineTerminationPropertyGroup) },
    {
      showIntervalSelector: item('ShowIntervalSelector', { boundLabel: 'showInterval' }),
      intervalWidthSelector: item('IntervalWidthSelector', { label: 'intervalLength', gap: 'wide' }),
    },
  ],
  onChange(parts) {
    fitArrowToLine(parts)
    parts.intervalWidthSelector.disabled = !parts.showIntervalSelector.checked
  },
})

export const CalloutStylePropertyPage = section({
  ...style,
  rows: [
    { CalloutBoxTypeSelector: item('CalloutBoxTypeSelector') },
    { colorTransparencyPropertyGroup: group(ColorTransparencyPropertyGroup) },
    { lineStylePropertyGroup: group(LineStylePropertyGroup()) },
    { lineTerminationPropertyGroup: group(CalloutTerminationPropertyGroup) },
  ],
  onChange: fitArrowToLine,
})

export const MeasuringTapeStylePropertyPage = section({
  ...style,
  rows: [
    {
      primaryColorSelector: item('PrimaryColorSelector', { label: 'lineColor' }),
      tapeColorSelector: item('TapeColorSelector', { label: 'tapeColor', gap: 'small' }),
    },
  ],
})

export const lineOfAnyWidth = { lineStylePropertyGroup: group(LineStylePropertyGroup({ minLineWidth: 0 })) }
const fill = { colorTransparencyPropertyGroup: group(ColorTransparencyPropertyGroup) }

/** Also the page of text boxes. */
export const ClosedShapeStylePropertyPage = section({ ...style, rows: [lineOfAnyWidth, fill] })

export const ClosedPolyArcStylePropertyPage = section({
  ...style,
  rows: [
    lineOfAnyWidth,
    fill,
    { shapeRotationSelector: item('ShapeRotationSelector', { label: 'shapeRotationSelector' }) },
  ],
})

export const RectangleStylePropertyPage = section({
  ...style,
  rows: [
    lineOfAnyWidth,
    fill,
    { cornerRadiusSelector: item('CornerRadiusSelector', { label: 'shapeCornerRadiusSelector' }) },
  ],
})

/** The buttons that mirror a symbol, and show it from other sides. */
export const flipRows = (label?: CoreText) =>
  [
    { canRingRow: wholeRow({ hidden: true }), CanRing: item('CanRing') },
    {
      shapeFlipSelectors: wholeRow(),
      verticalFlipButton: item('FlipButton', { label, settings: 'vertical' }),
      horizontalFlipButton: item('FlipButton', { settings: 'horizontal' }),
      previousAspectButton: item('ChangeAspectButton', { settings: 'previous' }),
      nextAspectButton: item('ChangeAspectButton', { settings: 'next' }),
    },
  ] as const

export function showAspectButtons(parts: PartsOf<ReturnType<typeof flipRows>>): void {
  const canRing = parts.CanRing.value === 'true'
  parts.previousAspectButton.visible = canRing
  parts.nextAspectButton.visible = canRing
}

export const GroupStylePropertyPage = section({
  ...style,
  rows: [
    { shapeFillColorSelector: item('FillColorSelector', { label: 'shapeFillColorSelector' }) },
    lineOfAnyWidth,
    ...flipRows('shapeFlip'),
  ],
  onChange: showAspectButtons,
})
