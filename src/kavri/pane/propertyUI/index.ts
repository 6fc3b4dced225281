import { item, text } from './cells'
import { definePropertyUI, GENERIC_UI, NULL_UI } from './registry'
import { section } from './Section'
import {
  ArcSizePropertyPage,
  CircleSizePropertyPage,
  ImageLocationPropertyPage,
  ImageSizePropertyPage,
  LineSizePropertyPage,
  RectangleSizePropertyPage,
  SquareSizePropertyPage,
} from './sizePages'
import {
  CalloutStylePropertyPage,
  ClosedPolyArcStylePropertyPage,
  ClosedShapeStylePropertyPage,
  GroupStylePropertyPage,
  LineStylePropertyPage,
  MeasuringTapeStylePropertyPage,
  PrimaryColorStylePropertyPage,
  RectangleStylePropertyPage,
} from './stylePages'
import {
  ArticulatingSizePropertyPage,
  ArticulatingStylePropertyPage,
  ArticulatingTextPropertyPage,
  AttachmentStylePropertyPage,
  AttachmentTextPropertyPage,
  EvidencePropertyPage,
  SymbolDataPropertyPages,
} from './symbolPages'
import {
  AxialTextPropertyPage,
  ClosedShapeTextPropertyPage,
  RectangleTextPropertyPage,
  TextBoxTextPropertyPage,
  TextPropertyPage,
} from './textPages'
import './measurements'
import './linearSymbols'
import './streets'
import './structures'

export { choosePropertyUI, createPropertyUI, definePropertyUI } from './registry'

const Visibility = section({
  topic: 'Visibility',
  title: 'visibilityTitle',
  rows: [{ VisibilitySelector: item('VisibilitySelector') }],
  onChange: ({ VisibilitySelector }) => VisibilitySelector.refreshViewList(),
})

definePropertyUI(GENERIC_UI, PrimaryColorStylePropertyPage)
definePropertyUI(NULL_UI, section({ rows: [{ message: text('noEditableProperties') }] }))

// Lines
const LineStyle = LineStylePropertyPage
const LineText = AxialTextPropertyPage
definePropertyUI('LinePropertyUI', LineStyle, LineText, LineSizePropertyPage, Visibility)
definePropertyUI('ArcPropertyUI', LineStyle, LineText, ArcSizePropertyPage, Visibility)
definePropertyUI('AxialPropertyUI', LineStyle, LineText, Visibility)
definePropertyUI('CalloutPropertyUI', TextPropertyPage, CalloutStylePropertyPage, Visibility)
definePropertyUI('MeasuringTapePropertyUI', MeasuringTapeStylePropertyPage, LineSizePropertyPage, Visibility)

// Closed shapes
const closed = [ClosedShapeStylePropertyPage, ClosedShapeTextPropertyPage, Visibility] as const
const rectangle = [RectangleStylePropertyPage, TextBoxTextPropertyPage, Visibility] as const
definePropertyUI('ClosedShapePropertyUI', ClosedPolyArcStylePropertyPage, TextPropertyPage, Visibility)
definePropertyUI('CirclePropertyUI', ...closed, CircleSizePropertyPage)
definePropertyUI('ClusterPropertyUI', ...closed, RectangleSizePropertyPage())
definePropertyUI('RectanglePropertyUI', ...rectangle, RectangleSizePropertyPage())
definePropertyUI('SquarePropertyUI', ...rectangle, SquareSizePropertyPage)
definePropertyUI('TextBoxPropertyUI', TextBoxTextPropertyPage, ClosedShapeStylePropertyPage, Visibility)
definePropertyUI(
  'ImagePropertyUI',
  RectangleTextPropertyPage(),
  ImageSizePropertyPage,
  ImageLocationPropertyPage,
  Visibility,
)

// Multi-part symbols
const symbolPages = (
  options: { [Option in 'centerPositionValid' | 'lengthAndWidthLabels' | 'hasProjectionNode']?: true },
) => [
  ArticulatingStylePropertyPage(options),
  ArticulatingTextPropertyPage(options),
  ArticulatingSizePropertyPage(options),
  Visibility,
  ...(options.lengthAndWidthLabels ? SymbolDataPropertyPages : []),
  EvidencePropertyPage,
]
definePropertyUI('ArticulatingPropertyUI', ...symbolPages({}))
definePropertyUI('ArticulatingUnitPropertyUI', ...symbolPages({ lengthAndWidthLabels: true }))
definePropertyUI('ArticulatingCenterTextPropertyUI', ...symbolPages({ centerPositionValid: true }))
definePropertyUI('ArticulatingProjectionNodeUI', ...symbolPages({ hasProjectionNode: true }))
definePropertyUI(
  'ImageAttachmentShapePropertyUI',
  AttachmentTextPropertyPage,
  AttachmentStylePropertyPage,
  RectangleSizePropertyPage(),
  ImageLocationPropertyPage,
  Visibility,
)

// Groups
const groupPages = (options: { centerPositionValid?: boolean; lengthAndWidthLabels?: boolean } = {}) =>
  [GroupStylePropertyPage, RectangleTextPropertyPage(options), RectangleSizePropertyPage(options)] as const
definePropertyUI('GroupPropertyUI', ...groupPages())
definePropertyUI('GroupCenterTextPropertyUI', ...groupPages({ centerPositionValid: true }))
definePropertyUI('GroupUnitPropertyUI', ...groupPages({ lengthAndWidthLabels: true }))
