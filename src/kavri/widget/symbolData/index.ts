import { kavri } from '../../kavri'
import type { DataRow } from '../../symbols/rows'
import { _MixinShapeValueSelector } from '../_MixinShapeValueSelector'
import { _MixinShapeAttributeSelector, attribute } from '../adapters'
import { EvidenceTree } from './EvidenceTree'
import { VehicleDataGrid } from './VehicleDataGrid'
import { VINSelector } from './VINSelector'

/** The controls for what a symbol stands for, by their module names. */
export const symbolDataSelectors = {
  VINSelector: () => new VINSelector(),
  VehicleDataGrid: () =>
    _MixinShapeValueSelector(new VehicleDataGrid(), {
      ...attribute('Data'),
      onUpdate: (value) =>
        kavri.transactor.changeAttributeSelectedShapes({
          attributeName: 'Data',
          value: value as DataRow[],
          isMergeable: false,
        }),
    }),
  EvidenceTree: () => _MixinShapeAttributeSelector(new EvidenceTree(), 'EvidenceItemAssocArray'),
} as const
