/*
 * Lists what stands on the quick access, home and draw strips, in the order in which it appears.
 * Each function returns entries made by the ToolbarEntries it is given, and the toolbar then fills
 * its strips with them. The configuration, the browser and the product type decide which optional
 * entries are included. These choices are made once, when a strip is built, so a later change of
 * the configuration doesn't add or remove entries.
 */
import { nls } from '../../nls'
import type { MenuEntry } from '../../ui'
import { features } from '../../utility/Compatibility'
import type { KavriConfig } from '../../utility/config'
import { type Entry, separator, type ToolbarEntries, text } from './entries'
import { importImage } from './importImage'
import { helpMenu, touchMenu } from './menus'

const DIAGRAM_FILES = '.svg,.ujb,.ujbm,.hvd,.hvdm,.ruv,.ruvm,.qlo,.qlom,.wyt,.wytm,.pxa,.pxam,.ikr,.ujbx'
const PICTURE_FILES = 'image/jpeg,image/gif,image/png,image/tiff'

const labels = nls.nlsToolbar

/** The browser whose print function can't print a diagram. */
export const canPrint = features.safari === undefined

/**
 * Takes functions rather than finished entries, so a control whose condition fails is never
 * created. The result is an empty array in that case, which spreads to nothing.
 */
const when = (condition: unknown, ...entries: (() => Entry)[]): Entry[] =>
  condition ? entries.map((create) => create()) : []

/**
 * The host's own menu is later placed in front of the leading separator, which then divides the
 * two.
 */
export function quickAccessStrip(make: ToolbarEntries): Entry[] {
  return [
    separator(),
    make.button('undo'),
    make.button('redo'),
    separator(),
    make.drawButton('draw_selectRectangle'),
    make.button('selectAll'),
    separator(),
    make.toggle('copy'),
    make.toggle('cut'),
    make.toggle('paste'),
    separator(),
    make.button('zoomIn'),
    make.button('zoomOut'),
    make.button('zoomToFit'),
    make.drawButton('draw_zoomToSelectRectangle'),
  ]
}

/**
 * Print depends on the browser, most other optional entries on the configuration. In template mode
 * the help menu goes together with the separator before it.
 */
export function homeStrip(make: ToolbarEntries, config: KavriConfig, productType?: string): Entry[] {
  const { editor } = make
  // Ties a label to its control, so that neither appears without the other.
  const labelled = (condition: unknown, label: string, create: () => Entry) =>
    when(condition, () => text(label), create)
  return [
    text(labels.loadDiagram),
    make.file('loadDiagram', labels.loadDiagram, DIAGRAM_FILES, (file) => make.run('loadDiagramFile', file)),
    text(labels.eraseAndStartOverLabel),
    make.button('eraseAndStartOver'),
    ...labelled(canPrint, labels.print, () => make.button('printDiagram')),
    separator(),
    text(labels.saveDiagram),
    make.button('saveDiagram', { includeFieldMeasurements: true }),
    text(labels.exportDiagram),
    make.button('exportImage'),
    ...labelled(config.copyDrawingEnabled, labels.copyDrawing, () => make.button('copyDrawing')),
    text(labels.gridLabel),
    make.customButton('enableGrid', (shown) => editor.executeCommand('enableGrid', shown)),
    ...labelled(config.templateManagementEnabled, labels.manageTemplates, () =>
      make.button('manageTemplates'),
    ),
    ...labelled(config.editorOptionsEnabled, labels.openOptionsLabel, () => make.button('openOptions')),
    ...labelled(config.enableMaps, nls.core.autoDraw, () => make.button('enableAutoDrawUI')),
    ...when(!config.templateMode, separator, () => helpMenu(make, productType)),
    ...when(config.pointerDevice === 'auto', () => touchMenu(make)),
  ]
}

/**
 * A maxImportedImageSize of 0 drops the separator, label and file picker for pictures together;
 * any other value, even undefined, keeps them.
 */
export function drawStrip(make: ToolbarEntries, config: KavriConfig): Entry[] {
  // Returns the label and the drop-down as a pair to be spread into the strip. The name becomes
  // part of the widget's id: 'streetMenu' gives 'kvr-tbar-streetMenu'. The toolbar looks up the
  // street and shape menus by these ids to show the tool in use, so a renamed menu needs the same
  // change in toolMenus.
  const menu = (name: string, icon: string, label: string, tooltip: string, items: MenuEntry[]) => [
    text(label),
    make.dropDown(`kvr-tbar-${name}`, icon, tooltip, items),
  ]
  // The icons of the street and shape menus are also named in toolMenus, which puts them back when
  // a tool ends; keep both places the same. A tool added here changes its menu's icon only if it
  // is listed there too.
  return [
    ...menu('streetMenu', 'street-draw', labels.streets, labels.basicStreetTools, [
      make.item('draw_streetStraight', { accelerator: '(ALT/Option+S)' }),
      make.item('draw_streetRoundabout'),
      make.item('draw_streetCurved'),
      make.item('draw_streetClosed'),
      make.item('draw_crosswalk'),
      make.item('draw_parkingStalls'),
      make.item('draw_freeStripe'),
      make.item('draw_stripeEraser'),
    ]),
    ...menu('structuresMenu', 'structure', labels.structures, labels.basicStructureTools, [
      make.item('draw_structure'),
      make.item('draw_structureMeasured'),
      make.item('draw_stairs'),
      make.item('draw_counterTop'),
    ]),
    ...menu('shapeMenu', 'draw', labels.shapes, labels.basicDrawingTools, [
      make.item('draw_line', { accelerator: '(ALT/Option+L)' }),
      make.item('draw_rect', { accelerator: '(ALT/Option+R)' }),
      make.item('draw_arc'),
      make.item('draw_polyArc'),
      make.item('draw_closedPolyArc'),
      make.item('draw_ellipse'),
      make.item('draw_square'),
      make.item('draw_circle'),
    ]),
    ...menu('measurement', 'measure', labels.measurement, labels.measurement, [
      make.item('draw_dimensionLine'),
      make.item('draw_measuringTape'),
    ]),
    ...menu('textMenu', 'text', labels.text, labels.text, [
      make.item('draw_textBox'),
      make.item('draw_callout'),
      'separator',
      make.item('textLarger'),
      make.item('textSmaller'),
    ]),
    ...menu('adjustMenu', 'adjust', labels.adjust, labels.adjust, adjustItems(make)),
    ...when(
      config.maxImportedImageSize !== 0,
      separator,
      () => text(labels.image),
      () =>
        make.file('imageImport', labels.imageImport, PICTURE_FILES, (file) => importImage(make.editor, file)),
    ),
  ]
}

/**
 * Inside a menu a divider is the plain string 'separator', whereas the strips use the separator()
 * entry. Rotating and aligning have submenus of their own, while the remaining commands stand
 * directly in the menu.
 */
function adjustItems(make: ToolbarEntries): MenuEntry[] {
  return [
    make.subMenu('kvr-tbar-rotateMenu', 'rotate', labels.rotate, [
      make.item('rotateRight10'),
      make.item('rotateRight45'),
      make.item('rotateRight90'),
      'separator',
      make.item('rotateLeft10'),
      make.item('rotateLeft45'),
      make.item('rotateLeft90'),
      'separator',
      make.item('rotate180'),
    ]),
    'separator',
    make.subMenu('kvr-tbar-alignMenu', 'align', labels.align, [
      make.item('align_Left'),
      make.item('align_Center'),
      make.item('align_Right'),
      'separator',
      make.item('align_Top'),
      make.item('align_Middle'),
      make.item('align_Bottom'),
    ]),
    'separator',
    make.item('nextAspect'),
    make.item('previousAspect'),
    'separator',
    make.item('flipVertical'),
    make.item('flipHorizontal'),
    'separator',
    make.item('bringToFront'),
    make.item('sendToBack'),
    'separator',
    make.item('group'),
    make.item('ungroup'),
    'separator',
    make.item('editProperties'),
    make.item('delete'),
  ]
}
