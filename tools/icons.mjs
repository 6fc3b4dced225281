// @ts-check
/**
 * Writes the general pictures of the editor from the Lucide set, in the colours of the pictures drawn
 * here. Run it after changing the table: node tools/icons.mjs
 */
import { readFileSync, writeFileSync } from 'node:fs'
import svgpath from 'svgpath'

const folder = new URL('../src/kavri/theme/icons/', import.meta.url)

const desktopFolder = new URL('../app/src/windows/pages/icons/', import.meta.url)

/** The pictures of the desktop program's own windows keep their names. */
const desktopIcons =
  `arrow-right circle-exclamation-point globe image-down languages layout-template library map pencil
  printer road trash wand-sparkles`.split(/\s+/)

const SLATE = '#3c4a56'
const BLUE = '#007ac2'

/** Picture file: icon of the set, then the numbers of those of its parts that are blue. */
const pictures = {
  'add-image': 'image-plus 0 1',
  'button-cancel': 'trash 0 1',
  'button-help': 'circle-question-mark 1 2',
  'button-update': 'rotate-3d 1 2',
  'cell-size-width': 'scaling 0 1 3',
  'character-bold': 'letter-b',
  'character-italic': 'italic',
  'character-latin': 'type',
  'character-size-decrease': 'a-arrow-down 0 1',
  'character-size-increase': 'a-arrow-up 0 1',
  'character-underline': 'underline 1',
  'clipboard-copy': 'copy 0',
  'clipboard-cut': 'scissors 0 3',
  'clipboard-paste': 'clipboard-paste 0 2',
  'command-redo-1': 'redo-2 0',
  'command-undo-1': 'undo-2 0',
  'comment-text': 'message-square-text 1 2 3',
  'document-format-kml': 'map-plus 2 3',
  'document-type-template-edit-filled': 'layout-template 0',
  'draw-rectangle-mod': 'shapes 0',
  'draw-street': 'road 0 1 2',
  'draw-view': 'scan-eye 4 5',
  'export-image': 'image-down 0 1 2',
  find: 'search',
  'folder-action-open-filled': 'folder-open',
  'form-empty-gear-filled': 'sliders-horizontal 2 3 4',
  fullscreen: 'fullscreen 4',
  grid: 'grid-3x3',
  home: 'house',
  'image-scale-filled': 'image-upscale 0 3',
  'images-filled': 'images 1',
  'location-map-filled-edit-filled': 'map-pin-pen 1',
  'manufacturing-process-1-gear-filled': 'settings 1',
  'measure-distance': 'ruler-dimension-line 0 4 5',
  'measure-filled': 'ruler',
  'menu-hamburger': 'menu',
  'modify-erase': 'eraser 1',
  'modify-mirror': 'flip-horizontal-2 2 3 4 5',
  'modify-mirror-vertical': 'flip-vertical-2 2 3 4 5',
  'object-align-bottom': 'align-end-horizontal 2',
  'object-align-center': 'align-center-vertical 0',
  'object-align-center-vertical': 'align-center-horizontal 0',
  'object-align-left': 'align-start-vertical 2',
  'object-align-right': 'align-end-vertical 2',
  'object-align-top': 'align-start-horizontal 2',
  'object-position-bring-front': 'bring-to-front 0',
  'object-position-send-back': 'send-to-back 0 1',
  'objects-group': 'group 4 5',
  'objects-ungroup': 'ungroup 0',
  'picture-cancel-2': 'file-x 2 3',
  'picture-crop-filled': 'crop 1',
  'printer-filled': 'printer 2',
  rename: 'text-cursor-input 0 3 4',
  rotate: 'refresh-cw 0 3',
  'rotate-left-filled': 'rotate-ccw 1',
  'rotate-right-filled': 'rotate-cw 1',
  'save-filled': 'save 1',
  'select-select-find-filled': 'scan-search 4 5',
  'select-shapes-rect': 'square-dashed-mouse-pointer 0',
  'symbol-info': 'info 1 2',
  'symbol-not-favorite': 'star',
  'text-box': 'square-text 1 2 3',
  'tool-pencil': 'pencil 1',
  'touch-mode': 'pointer',
  'tree-collapse': 'square-minus 1',
  'tree-expand': 'square-plus 1 2',
  'view-capture-area': 'camera 1',
  'zoom-in': 'zoom-in 2 3',
  'zoom-out': 'zoom-out 2',
  MouseMode: 'mouse 1',
  TouchMode: 'pointer',
}

const set = JSON.parse(readFileSync(new URL(import.meta.resolve('@iconify-json/lucide/icons.json')), 'utf8'))

/**
 * The icon's shapes, its paths taken apart into single strokes.
 * @param {string} icon
 * @returns {string[]}
 */
function partsOf(icon) {
  return set.icons[icon].body
    .match(/<(path|circle|rect|ellipse)[^>]*>/g)
    .flatMap((/** @type {string} */ shape) => {
      const path = / d="([^"]+)"/.exec(shape)?.[1]
      if (!path) return shape
      const strokes = svgpath(path).abs().round(3).toString().split(/(?=M)/)
      return strokes.map((stroke) => `<path d="${stroke}"/>`)
    })
}

/** @param {string} source @param {URL} file */
function write(source, file) {
  const [icon = '', ...blue] = source.split(' ')
  const shapes = partsOf(icon).map((shape, number) =>
    blue.includes(String(number)) ? shape.replace('/>', ` stroke="${BLUE}"/>`) : shape,
  )
  const open = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="${SLATE}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">`
  writeFileSync(file, `${open}${shapes.join('')}</svg>\n`)
}

for (const [file, source] of Object.entries(pictures)) write(source, new URL(`${file}.svg`, folder))
for (const icon of desktopIcons) write(icon, new URL(`${icon}.svg`, desktopFolder))
