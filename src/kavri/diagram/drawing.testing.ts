import '../command'
import '../gis/gis'
import { kavri } from '../kavri'
import { releaseAll } from '../topic'
import type { DiagramHost } from './host'
import { DiagramManager } from './manager'
import { Transactor } from './transactor'

const CANVAS = `
  <div class="kavriContent"><div id="kavri-editor-main" tabindex="0" style="width: 800px; height: 600px">
    <svg id="kvr-svgroot" xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"
        width="100%" height="100%" overflow="hidden" kvr-idshapenext="1">
      <defs><filter id="kvr-inactive-layer-filter"/></defs>
      <g id="kvr-host" transform="matrix(1,0,0,-1,0,0)">
        <g id="kvr-canvaslimits"/>
        <g id="kvr-diagram" data-dojo-attach-point="viewport" fill="#FFFFFF" stroke="#000000" stroke-width="1"
          stroke-linecap="round" stroke-linejoin="round" text-anchor="middle" font-family="Arial"/>
        <g id="kvr-selmarks"/>
      </g>
      <g id="kvr-handles"/>
    </svg>
  </div></div>`

/** For tests: an empty drawing in the page, with "base" active, at one pixel for each inch. */
export function openTestDrawing(host?: Partial<DiagramHost>): void {
  releaseAll()
  document.body.innerHTML = `<div>${CANVAS}</div>`
  kavri.diagramManager = new DiagramManager({
    svgroot: document.querySelector<SVGSVGElement>('#kvr-svgroot')!,
    viewport: document.querySelector<SVGGElement>('#kvr-diagram')!,
    host,
  })
  kavri.transactor = new Transactor()
  kavri.diagramManager.initializeDiagram()
  kavri.diagramManager.setActiveLayer('base')
}

/** What a store of the drawing writes. */
export function storedText(options: object = {}): string {
  const parsed = kavri.diagramManager.parseOutputOptions(options)
  if (parsed instanceof Error) throw parsed
  let stored = ''
  const fail = (error: unknown) => {
    throw error
  }
  kavri.diagramManager.diagramStore(parsed, (text) => (stored = text), fail)
  return stored
}

/** The same with nothing kept of earlier stores: each shape counts as changed. */
export function newlyStoredText(): string {
  for (const shape of kavri.diagramManager.viewport.querySelectorAll(':scope > g > *'))
    for (const isMarked of [true, false]) shape.toggleAttribute('changed', isMarked)
  return storedText()
}

/** How many steps the history holds. */
export const steps = () => kavri.transactor.transactionHistory.transactions.length

/** Adds the shapes and selects them. */
export function select(...shapes: SVGElement[]): SVGElement[] {
  for (const shape of shapes) kavri.transactor.shapeAddOrdered(shape)
  kavri.diagramManager.shapesSelect(shapes.map((shape) => shape.id))
  return shapes
}
