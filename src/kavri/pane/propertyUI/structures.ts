import { group, item } from './cells'
import { ColorTransparencyPropertyGroup, TextPropertyGroup } from './groups'
import { definePropertyUI } from './registry'
import { type Row, section } from './Section'
import { ClosedPolyArcStylePropertyPage } from './stylePages'

const definePage = (name: string, ...rows: Row[]) => definePropertyUI(name, section({ rows }))

const wallWidth = item('StructureWidthSelector', { label: 'wallWidth' })
const color = item('ComponentStrokeColorSelector', { label: 'color', gap: 'small' })

definePage(
  'StructurePropertyUI',
  { wallWidth, color: item('StrokeColorSelector', { label: 'color', gap: 'small' }) },
  {
    newWallWidth: item('StructureNewWidthSelector', { label: 'newWalls' }),
    rotation: item('StructureShapeRotationSelector', { label: 'shapeRotationSelector', gap: 'small' }),
  },
  {
    outputInterior: item('OutputInteriorDimensionLineSelector', {
      label: 'outputDimensionLines',
      boundLabel: 'dimLineInterior',
    }),
    outputExterior: item('OutputExteriorDimensionLineSelector', { boundLabel: 'dimLineExterior' }),
  },
  {
    displayInterior: item('DisplayInteriorDimensionLineSelector', {
      label: 'displayDimensionLines',
      boundLabel: 'dimLineInterior',
    }),
    displayExterior: item('DisplayExteriorDimensionLineSelector', { boundLabel: 'dimLineExterior' }),
  },
)

definePage(
  'StructureWallPropertyUI',
  { wallWidth, color },
  { exteriorLength: item('ExteriorWallLengthSelector', { label: 'exterior' }) },
  { interiorLength: item('InteriorWallLengthSelector', { label: 'interior' }) },
)

// Openings

const doorRow = { width: item('StructureWidthSelector', { label: 'doorwayWidth' }), color }
definePage('StructureDoorStandardPropertyUI', doorRow)
definePage('StructureDoorFrenchPropertyUI', doorRow)
definePage('StructureDoorPocketPropertyUI', doorRow, { flip: item('PocketDoorFlipSelector') })
definePage(
  'StructureDoorGaragePropertyUI',
  { width: item('StructureDoorGarageWidthSelector', { label: 'doorwayWidth' }) },
  { height: item('StructureDoorGarageHeightSelector', { label: 'doorGarageHeight' }) },
  {
    color: item('ComponentStrokeColorSelector', { label: 'color' }),
    showOverhead: item('StructureDoorGarageShowOverheadSelector', {
      boundLabel: 'doorGarageToggleOverhead',
      gap: 'small',
    }),
  },
)

const openingWidth = item('StructureWallOpeningWidthSelector', { label: 'doorwayWidth' })

/** Openings of different widths can't be given one. */
function defineOpeningPage(name: string, width: typeof openingWidth, others: Row = {}): void {
  const page = section({
    rows: [{ width, ...others }],
    onChange(parts) {
      parts.width.disabled = parts.width.value === null
    },
  })
  definePropertyUI(name, page)
}

defineOpeningPage('StructureWallOpeningPropertyUI', openingWidth)
defineOpeningPage('StructureDoorSlidingPropertyUI', openingWidth, { color })
defineOpeningPage(
  'StructureWindowStandardPropertyUI',
  item('StructureWindowWidthSelector', { label: 'windowWidth' }),
  { color },
)

// Stairs and counter tops

const StairsStylePropertyPage = section({
  topic: 'Style',
  title: 'stylePageTitle',
  rows: [
    {
      lineWidthSelector: item('LineWidthSelector', { label: 'lineWidthAlt' }),
      strokeColorSelector: item('StrokeColorSelector', { gap: 'small' }),
    },
    { colorTransparencyPropertyGroup: group(ColorTransparencyPropertyGroup) },
    { showDirectionSelector: item('ShowDirectionSelector', { boundLabel: 'showDirection' }) },
  ],
})

const StairsSizePropertyPage = section({
  topic: 'Size',
  title: 'sizePageTitle',
  rows: [
    { stairDepthSelector: item('StairTreadDepthSelector', { label: 'treadDepth' }) },
    { stairWidthSelector: item('StairTreadWidthSelector', { label: 'treadWidth' }) },
  ],
})

const StairsTextPropertyPage = section({
  topic: 'Text',
  title: 'textPageTitle',
  rows: [
    { textPropertyGroup: group(TextPropertyGroup) },
    { textPositionSelector: item('StairsTextPositionSelector') },
  ],
  onChange(parts) {
    parts.textPositionSelector.disabled = parts.textPropertyGroup.isTextSelectorEmpty()
  },
})

definePropertyUI('StairsPropertyUI', StairsStylePropertyPage, StairsSizePropertyPage, StairsTextPropertyPage)
definePropertyUI('CounterTopPropertyUI', ClosedPolyArcStylePropertyPage)
