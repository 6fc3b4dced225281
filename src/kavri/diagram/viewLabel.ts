import { kavri } from '../kavri'
import type { ViewState } from '../shape/roles'
import { getHandleRadius } from '../utility/Utility'

const LABEL_ID = 'kavri-view-label'

/** Names the active view above its upper left corner. */
export function showViewLabel({ name, description, viewRect }: ViewState): void {
  const label = findLabel() ?? addLabel()
  const corner = kavri.diagramManager.userPtToDevicePt({ x: viewRect.left, y: viewRect.top })
  label.style.left = `${corner.x}px`
  label.style.top = `${corner.y - 5 * getHandleRadius()}px`
  label.textContent = description ? `${name} - ${description}` : name
  label.style.display = 'block'
}

export function hideViewLabel(): void {
  const label = findLabel()
  if (label) label.style.display = 'none'
}

function findLabel(): HTMLElement | null {
  return document.getElementById(LABEL_ID)
}

function addLabel(): HTMLElement {
  const label = document.createElement('div')
  label.id = LABEL_ID
  label.style.position = 'absolute'
  kavri.diagramManager.svgroot.after(label)
  return label
}
