import { kavri } from '../kavri'
import { agentOf } from './agents'

/** The size that new texts have in the active view; nothing when no view is active. */
export function getViewFontSize(): number | undefined {
  const view = kavri.diagramManager.findActiveView()
  return view ? agentOf<{ getInitialFontSize?(): number }>(view).getInitialFontSize?.() : undefined
}
