import { kavri } from '../../kavri'
import type { AttributeName } from '../../shape/attributes'
import { asEvidenceHolder } from '../../shape/roles'
import { isUnit } from '../../shape/symbol/source'
import { kvrMeta } from '../../tenum'
import type { ShapeGetter } from '../../widget/_MixinShapeValueSelector'
import { type CoreText, group, item } from './cells'
import {
  ArticulatingTerminationPropertyGroup,
  agentsOf,
  ColorTransparencyPropertyGroup,
  TextPropertyGroup,
} from './groups'
import { type Row, section } from './Section'
import { keepFixedSize, rectangleSizeRows } from './sizePages'
import { flipRows, lineOfAnyWidth, showAspectButtons } from './stylePages'

const style = { topic: 'Style', title: 'stylePageTitle' } as const
const text = { topic: 'Text', title: 'textPageTitle' } as const

function onlyShape(getters: readonly ShapeGetter[]) {
  return getters.length === 1 ? getters[0]() : undefined
}

function isOneUnit(getters: readonly ShapeGetter[]): boolean {
  const shape = onlyShape(getters)
  return !!shape && isUnit(shape)
}

export const ArticulatingStylePropertyPage = ({ hasProjectionNode = false } = {}) =>
  section({
    ...style,
    rows: [
      { colorTransparencyPropertyGroup: group(ColorTransparencyPropertyGroup) },
      lineOfAnyWidth,
      ...(hasProjectionNode
        ? [{ lineTerminationPropertyGroup: group(ArticulatingTerminationPropertyGroup) }]
        : []),
      ...flipRows(),
    ],
    onChange: showAspectButtons,
  })

export const ArticulatingTextPropertyPage = ({ centerPositionValid = false } = {}) =>
  section({
    ...text,
    rows: [
      { textPropertyGroup: group(TextPropertyGroup) },
      {
        textPositionSelector: item('ClusterTextPositionSelector', { settings: { centerPositionValid } }),
        showVehicleDataTextSelector: item('ShowVehicleDataTextSelector', {
          boundLabel: 'showVehicleDataLabel',
          labelId: 'kvr-show-vehicle-data-label',
          gap: 'wide',
        }),
      },
    ],
    afterWalk({ textPositionSelector, textPropertyGroup, showVehicleDataTextSelector }, getters) {
      textPositionSelector.disabled = textPropertyGroup.isTextSelectorEmpty()
      showVehicleDataTextSelector.visible = isOneUnit(getters)
    },
  })

/** Small things ask for small steps. */
export const ArticulatingSizePropertyPage = ({ lengthAndWidthLabels = false } = {}) =>
  section({
    topic: 'Size',
    title: 'sizePageTitle',
    rows: rectangleSizeRows(lengthAndWidthLabels),
    afterWalk(parts, getters) {
      const { shapeWidthSelector, shapeHeightSelector } = parts
      const delta = agentsOf(getters)[0]?.getMetadata(kvrMeta.resizeDelta) === 'minor' ? 'minor' : 'major'
      shapeWidthSelector.delta = shapeHeightSelector.delta = delta
      keepFixedSize(parts, getters)
    },
  })

export const AttachmentTextPropertyPage = section({
  ...text,
  rows: [{ textColorSelector: item('TextColorSelector', { label: 'color' }) }],
})

export const AttachmentStylePropertyPage = section({
  ...style,
  rows: [
    { shapeFillColorSelector: item('FillColorSelector', { label: 'shapeFillColorSelector' }) },
    lineOfAnyWidth,
  ],
})

const textSize = (attributeName: AttributeName, label: CoreText) =>
  item('TextSizeSelector', { label, gap: 'wide', settings: { attributeName } })

const dataPage = (title: CoreText, isForUnits: boolean, ...vinRows: Row[]) =>
  section({
    topic: 'Data',
    title,
    isFor: (getters) => getters.length === 1 && isOneUnit(getters) === isForUnits,
    rows: [
      {
        showVehicleDataSelector: item('ShowVehicleDataSelector', { boundLabel: 'showData' }),
        vehicleDataTextSizeSelector: textSize('VehicleDataTextSize', 'textSize'),
      },
      ...vinRows,
      { dataGrid: item('VehicleDataGrid') },
    ],
    onChange({ showVehicleDataSelector, vehicleDataTextSizeSelector }) {
      vehicleDataTextSizeSelector.disabled = !showVehicleDataSelector.checked
    },
  })

/** One for a single vehicle, one for any other single symbol with rows. */
export const SymbolDataPropertyPages = [
  dataPage('vehicleDataPageTitle', true, { vehicleVINSelector: item('VINSelector') }),
  dataPage('requiredDataPageTitle', false),
]

export const EvidencePropertyPage = section({
  topic: 'Evidence',
  title: 'evidencePageTitle',
  isFor: (getters) => getters.length === 1 && !!kavri.availableEvidence?.length,
  rows: [
    { evidenceTextSizeSelector: textSize('EvidenceTextSize', 'size') },
    { evidenceTree: item('EvidenceTree') },
  ],
  afterWalk({ evidenceTextSizeSelector, evidenceTree }, getters) {
    evidenceTree.setEvidenceLists(kavri.availableEvidence ?? [])
    evidenceTextSizeSelector.disabled = !asEvidenceHolder(
      onlyShape(getters)?.node,
    )?.getEvidenceItemAssocArray().length
  },
})
