import { Limits } from '../../tenum'
import { group, item, wholeRow } from './cells'
import { ColorTransparencyPropertyGroup } from './groups'
import { definePropertyUI } from './registry'
import { section } from './Section'
import { arcSizeRows, followArcSize } from './sizePages'
import { AxialTextPropertyPage } from './textPages'

const LinearSymbolStylePropertyPage = section({
  topic: 'Style',
  title: 'stylePageTitle',
  rows: [
    { colorTransparencyPropertyGroup: group(ColorTransparencyPropertyGroup) },
    {
      shapeFlipSelectors: wholeRow(),
      shapeStrokeColorSelector: item('StrokeColorSelector', { label: 'shapeStrokeColorSelector' }),
      verticalFlipButton: item('FlipButton', { settings: 'vertical', gap: 'small' }),
      horizontalFlipButton: item('FlipButton', { settings: 'horizontal' }),
    },
  ],
})

const size = { topic: 'Size', title: 'sizePageTitle' } as const
const width = { shapeWidthSelector: item('WidthSelector', { label: 'width' }) }
const length = { shapeLengthSelector: item('ShapeLengthSelector', { label: 'shapeLengthSelector' }) }

const ArcSize = section({
  ...size,
  rows: [width, ...arcSizeRows({ max: Limits.maxSymbolLinearLength * 12 })],
  onChange: followArcSize,
})

const pages = [LinearSymbolStylePropertyPage, AxialTextPropertyPage] as const
definePropertyUI('LinearSymbolLinePropertyUI', ...pages, section({ ...size, rows: [width, length] }))
definePropertyUI('LinearSymbolMultiSegmentPropertyUI', ...pages, section({ ...size, rows: [width] }))
definePropertyUI('LinearSymbolArcPropertyUI', ...pages, ArcSize)
