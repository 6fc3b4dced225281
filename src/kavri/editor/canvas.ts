import { Color, id, kvrAttr, Limits } from '../tenum'

/** Inches: the grey around the canvas ends there. */
const SURROUNDINGS = 4 * Limits.maxDiagramCoordinate

function square(half: number): string {
  return `M${-half},${-half}L${half},${-half}L${half},${half}L${-half},${half}Z`
}

const CANVAS = `
<div id="${id.autoDrawContainer}"></div>
<svg id="${id.svgroot}" xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"
    width="100%" height="100%" overflow="hidden" style="position:absolute;left:0;top:0" ${kvrAttr.idShapeNext}="1">
  <defs>
    <filter id="${id.inactiveLayerFilter}" filterUnits="userSpaceOnUse">
      <feColorMatrix type="matrix" values="0.3333 0.3333 0.3333 0 0  0.3333 0.3333 0.3333 0 0
        0.3333 0.3333 0.3333 0 0  0 0 0 0.5 0"/>
    </filter>
  </defs>
  <g id="${id.host}" transform="matrix(1,0,0,-1,0,0)">
    <g id="${id.canvasLimitsGroup}" stroke="#FFFFFF" stroke-width="0" stroke-opacity="1" pointer-events="none">
      <path d="${square(SURROUNDINGS)}" fill="${Color.gray}"/>
      <path d="${square(Limits.maxDiagramCoordinate)}" fill="#FFFFFF"/>
      <clipPath id="${id.measurementLayerClipPath}">
        <path id="${id.measurementLayerClipPathShape}" d="${square(Limits.maxDiagramCoordinate)}"/>
      </clipPath>
    </g>
    <g id="${id.diagram}" data-dojo-attach-point="viewport" fill="#FFFFFF" fill-opacity="1.0" fill-rule="evenodd"
      stroke="#000000" stroke-width="1" stroke-opacity="1.0" stroke-linecap="round" stroke-linejoin="round"
      text-anchor="middle" font-family="Arial" font-weight="normal"></g>
    <g id="${id.selMarksGroup}" stroke="#aaebaa" stroke-width="1" stroke-dasharray="5, 3" stroke-opacity="1"
      fill="none" pointer-events="none"></g>
  </g>
  <g id="${id.handlesGroup}"></g>
</svg>`

export interface Canvas {
  svgroot: SVGSVGElement
  viewport: SVGGElement
  /** For the panel that an empty diagram shows, and that of auto-draw. */
  startPanel: HTMLElement
}

/** Fills the element with the panel's place and the empty drawing. */
export function createCanvas(container: HTMLElement): Canvas {
  container.innerHTML = CANVAS
  return {
    svgroot: container.querySelector<SVGSVGElement>(`#${id.svgroot}`)!,
    viewport: container.querySelector<SVGGElement>(`#${id.diagram}`)!,
    startPanel: container.querySelector<HTMLElement>(`#${id.autoDrawContainer}`)!,
  }
}
