import { agentName, kvrAttr, kvrMeta, svgAttr } from '../../../tenum'
import { _getMetadataElement, serializeMetadata } from '../../../utility/UtilitySerialize'
import { asLabelled } from '../../roles'

/** The first clusters had pictures without a version, and hid the text inside symbols. */
export function upgradeFirstVersion(core: SVGElement): void {
  const isPicture = core.getAttribute(kvrAttr.agent) === agentName.image
  if (isPicture && !_getMetadataElement(core)) serializeMetadata(core, { [kvrMeta.version]: 1 })
  asLabelled(core)?.getTextChild()?.removeAttribute(svgAttr.display)
}
