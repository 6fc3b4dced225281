import { Topic, type TopicName } from '../tenum'

/** Why a command can't run just now; the text comes from `disabledReason`. */
export type Need =
  | 'selection'
  | 'severalShapes'
  | 'group'
  | 'aspects'
  | 'text'
  | 'clipboard'
  | 'undo'
  | 'redo'
  | 'view'
  | 'zoom'
  | 'streetsLayer'
  | 'structuresLayer'

export interface Command {
  /** The channel on which the command is published. */
  topic: TopicName
  /** Published ahead of the caller's arguments. */
  subTopic?: string | number
  /** Runs on until an end message names it. */
  longRunning?: boolean
  /** Stays off until the engine enables it. */
  startsDisabled?: boolean
  /** The text of its button or menu item, as "bundle.key". */
  label?: string
  /** Key signatures that run it. */
  keys?: readonly string[]
  /** What is missing while it is disabled. */
  needs?: Need
}

const ctrl = (key: string) => [`ctrl+${key}`, `meta+${key}`] as const

const draw = (subTopic: string, label?: string, more: Partial<Command> = {}): Command => ({
  topic: Topic.cmdDraw,
  subTopic,
  longRunning: true,
  label,
  ...more,
})
const drawStreet = (subTopic: string, label: string, keys?: readonly string[]) =>
  draw(subTopic, label, { needs: 'streetsLayer', keys })
const drawStructure = (subTopic: string, label: string) => draw(subTopic, label, { needs: 'structuresLayer' })

/** A command that is off until something stands in the drawing for it to work on. */
const after = (needs: Need, topic: TopicName, label?: string, more: Partial<Command> = {}): Command => ({
  topic,
  label,
  needs,
  startsDisabled: true,
  ...more,
})
const align = (side: string, label: string) =>
  after('severalShapes', Topic.cmdAlign, label, { subTopic: side })
/** Degrees, positive to the left. */
const rotate = (degrees: number, label?: string) =>
  after('selection', Topic.cmdRotate, label, { subTopic: degrees })

const table = {
  cut: after('selection', Topic.cmdCut, 'core.cut', { keys: ctrl('x') }),
  copy: after('selection', Topic.cmdCopy, 'core.copy', { keys: ctrl('c') }),
  paste: after('clipboard', Topic.cmdPaste, 'core.paste', { keys: ctrl('v') }),
  delete: after('selection', Topic.cmdDelete, 'nlsToolbar.deleteSelectedShapes', { keys: ['del'] }),
  undo: after('undo', Topic.cmdUndo, 'core.undo', { keys: ctrl('z') }),
  redo: after('redo', Topic.cmdRedo, 'core.redo', { keys: ['ctrl+y', 'meta+shift+z'] }),

  draw_textBox: draw('textBox', 'nls_Shapes.textBoxDesc', { keys: ['alt+t'] }),
  draw_callout: draw('callout', 'nls_Shapes.calloutDesc', { keys: ['alt+c'] }),
  draw_dimensionLine: draw('dimensionLine', 'nls_Shapes.dimensionLineDesc', { keys: ['alt+d'] }),
  draw_measuringTape: draw('measuringTape', 'nls_Shapes.measuringTapeDesc'),
  draw_streetStraight: drawStreet('streetStraight', 'nls_Shapes.streetStraight', ['alt+s']),
  draw_streetRoundabout: drawStreet('streetRoundabout', 'nls_Shapes.streetRoundabout'),
  draw_streetClosed: drawStreet('streetClosed', 'nls_Shapes.streetClosed'),
  draw_streetCurved: drawStreet('streetCurved', 'nls_Shapes.streetCurved'),
  draw_freeStripe: drawStreet('freeStripe', 'nls_Shapes.stripeDesc', ['alt+f']),
  draw_crosswalk: drawStreet('crosswalk', 'nls_Shapes.crosswalkDesc'),
  draw_parkingStalls: drawStreet('parkingStalls', 'nls_Shapes.parkingStallsDesc'),
  draw_structure: drawStructure('structure', 'nls_Shapes.structureDesc'),
  draw_structureMeasured: drawStructure('structureMeasured', 'nls_Shapes.structureMeasuredDesc'),
  draw_stairs: drawStructure('stairs', 'nls_Shapes.stairsDesc'),
  draw_counterTop: drawStructure('counterTop', 'nls_Shapes.counterTopDesc'),
  draw_line: draw('line', 'nls_Shapes.line', { keys: ['alt+l'] }),
  draw_rect: draw('rect', 'nls_Shapes.rect', { keys: ['alt+r'] }),
  draw_arc: draw('arc', 'nls_Shapes.arc'),
  draw_polyArc: draw('polyArc', 'nls_Shapes.polyArc'),
  draw_closedPolyArc: draw('closedPolyArc', 'nls_Shapes.closedPolyArc'),
  draw_ellipse: draw('ellipse', 'nls_Shapes.ellipse'),
  draw_square: draw('square', 'nls_Shapes.square'),
  draw_circle: draw('circle', 'nls_Shapes.circle'),
  draw_stripeEraser: drawStreet('stripeEraser', 'nlsToolbar.stripeEraser', ['alt+e']),
  draw_view: draw('view', 'nlsToolbar.drawViewRect'),
  draw_symbol: draw('symbolLinear'),

  abortCurrentDraw: { topic: Topic.drawCancel },
  abortCommand: { topic: Topic.cmdCancel },
  imageImport: { topic: Topic.cmdImageImport, label: 'nlsToolbar.imageImport' },
  importImageFile: { topic: Topic.cmdImportImageFile },
  importKMLFile: { topic: Topic.cmdImportKMLFile },
  textSmaller: after('text', Topic.cmdTextMakeSmaller, 'nlsToolbar.decreaseTextSize', {
    keys: ctrl('shift+<'),
  }),
  textLarger: after('text', Topic.cmdTextMakeLarger, 'nlsToolbar.increaseTextSize', {
    keys: ctrl('shift+>'),
  }),
  zoomIn: { topic: Topic.zoomIn, label: 'nlsToolbar.zoomIn', keys: ctrl('+'), needs: 'zoom' },
  zoomOut: { topic: Topic.zoomOut, label: 'nlsToolbar.zoomOut', keys: ctrl('-'), needs: 'zoom' },
  zoomToFit: { topic: Topic.zoomToFit, label: 'nlsToolbar.zoomToFit', keys: ctrl('0') },
  eraseAndStartOver: { topic: Topic.cmdEraseAndStartOver, label: 'nlsToolbar.eraseAndStartOver' },
  enableGrid: { topic: Topic.enableGrid, label: 'nlsToolbar.gridDesc' },
  enableAutoDrawUI: { topic: Topic.enableAutoDrawUI, label: 'nlsToolbar.toggleAutoDraw' },
  refreshTemplateManager: { topic: Topic.refreshTemplateManager },

  bringToFront: after('selection', Topic.cmdShapeBringToFront, 'nlsToolbar.bringToFront', {
    keys: ctrl('shift+]'),
  }),
  sendToBack: after('selection', Topic.cmdShapeSendToBack, 'nlsToolbar.sendToBack', {
    keys: ctrl('shift+['),
  }),
  group: after('severalShapes', Topic.cmdGroup, 'nlsToolbar.group', { keys: ctrl('g') }),
  ungroup: after('group', Topic.cmdUngroupSelected, 'nlsToolbar.ungroup', { keys: ctrl('u') }),
  toggleStretching: after('selection', Topic.cmdToggleStretchHandles, 'core.stretchable'),
  toggleResizing: after('selection', Topic.cmdToggleResizeHandles, 'core.showSizingHandles'),
  flipVertical: after('selection', Topic.cmdFlipVertical, 'nlsToolbar.flipVertical'),
  flipHorizontal: after('selection', Topic.cmdFlipHorizontal, 'nlsToolbar.flipHorizontal'),
  changeOrientation: { topic: Topic.cmdNextAspect },
  nextAspect: after('aspects', Topic.cmdNextAspect, 'nlsToolbar.nextAspect', { keys: ['alt+o'] }),
  previousAspect: after('aspects', Topic.cmdPreviousAspect, 'nlsToolbar.previousAspect', {
    keys: ['alt+shift+o'],
  }),
  align_Top: align('Top', 'nlsToolbar.top'),
  align_Bottom: align('Bottom', 'nlsToolbar.bottom'),
  align_Right: align('Right', 'nlsToolbar.right'),
  align_Left: align('Left', 'nlsToolbar.left'),
  align_Middle: align('Middle', 'nlsToolbar.middle'),
  align_Center: align('Center', 'nlsToolbar.center'),
  editProperties: after('selection', Topic.cmdEditProperties, 'nlsToolbar.editShapeProperties'),
  rotate: after('selection', Topic.cmdRotate, 'nlsToolbar.rotate'),
  rotateCounterClockwise: rotate(15),
  rotateClockwise: rotate(-15),
  rotateRight10: rotate(-10, 'nlsToolbar.rotateRight10'),
  rotateRight45: rotate(-45, 'nlsToolbar.rotateRight45'),
  rotateRight90: rotate(-90, 'nlsToolbar.rotateRight90'),
  rotateLeft10: rotate(10, 'nlsToolbar.rotateLeft10'),
  rotateLeft45: rotate(45, 'nlsToolbar.rotateLeft45'),
  rotateLeft90: rotate(90, 'nlsToolbar.rotateLeft90'),
  rotate180: rotate(180, 'nlsToolbar.rotate180'),
  editText: after('text', Topic.cmdTextEdit, undefined, { longRunning: true }),

  draw_selectRectangle: draw('selectRectangle', 'nlsToolbar.drawSelectionRectangle'),
  draw_zoomToSelectRectangle: draw('zoomToSelectRectangle', 'nlsToolbar.drawZoomToSelectRectangle'),
  selectAll: { topic: Topic.shapeSelectAll, label: 'nlsToolbar.selectAll2', keys: ctrl('a') },
  applyTemplate: { topic: Topic.cmdTemplateSelect },
  addImageAttachmentSymbol: { topic: Topic.cmdAddImageAttachment },
  addDocumentAttachmentSymbol: { topic: Topic.cmdAddDocumentAttachment },
  addVideoAttachmentSymbol: { topic: Topic.cmdAddVideoAttachment },
  printDiagram: { topic: Topic.cmdPrintDiagram, label: 'nlsToolbar.printDiagram' },

  requestCasebookLocation: { topic: Topic.cmdRequestCasebookLocation },
  setLocation: { topic: Topic.cmdSetMapLocation },
  requestLocation: { topic: Topic.cmdRequestLocation, label: 'core.setLocation' },
  requestMap: { topic: Topic.cmdRequestMap, label: 'core.getMap' },
  requestAutoDraw: { topic: Topic.cmdRequestAutoDraw },
  deleteAutoDrawShapes: { topic: Topic.cmdDeleteAutoDrawShapes },
  setMapService: { topic: Topic.cmdSetMapService },
  configureMapService: { topic: Topic.cmdConfigureMapService, label: 'nlsToolbar.mapConfigureLabel' },
  setDataSource: { topic: Topic.cmdSetDataSource },
  setMapOpacity: { topic: Topic.cmdSetMapOpacity },
  removeMap: { topic: Topic.cmdRemoveMap, label: 'nlsToolbar.removeMapLabel' },
  refreshMap: { topic: Topic.cmdRefreshMap, label: 'core.refreshMap' },
  getMap: { topic: Topic.cmdGetMap },

  pan: { topic: Topic.pan },
  move: { topic: Topic.cmdOffset },
  showErrorLog: { topic: Topic.cmdShowErrorLog, label: 'nlsToolbar.helpErrorlog' },

  activateView: { topic: Topic.cmdActivateView },
  deactivateView: { topic: Topic.cmdDeactivateView },
  addView: { topic: Topic.cmdAddView, label: 'nlsToolbar.viewCaptureArea' },
  deleteView: { topic: Topic.cmdDeleteView },
  deleteActiveView: after('view', Topic.cmdDeleteActiveView, 'nlsToolbar.viewDelete'),
  renameView: after('view', Topic.cmdRenameView, 'nlsToolbar.viewRename', { longRunning: true }),
  resizeView: after('view', Topic.cmdResizeView, 'nlsToolbar.viewResize', { longRunning: true }),
  setViewSuppressMap: after('view', Topic.cmdSetViewSuppressMap, 'nlsToolbar.viewShowMap'),
  setPrimaryView: { topic: Topic.cmdSetPrimaryView },

  exportImage: { topic: Topic.cmdExportImage, label: 'nlsToolbar.exportAsImage' },
  showLayer: { topic: Topic.cmdShowLayer },
  hideLayer: { topic: Topic.cmdHideLayer },
  saveDiagram: { topic: Topic.cmdSaveDiagram, label: 'nlsToolbar.saveDiagram' },
  copyDrawing: { topic: Topic.cmdCopyDrawing, label: 'nlsToolbar.copyDrawing' },
  throwTestException: { topic: Topic.cmdThrowTestException },
  loadDiagramFile: { topic: Topic.cmdLoadDiagramFile, label: 'nlsToolbar.loadDiagram' },
  manageTemplates: { topic: Topic.cmdManageTemplates, label: 'nlsToolbar.manageTemplates' },
  openOptions: { topic: Topic.cmdOpenOptions, label: 'nlsToolbar.openOptions' },
} satisfies Record<string, Command>

export type CommandId = keyof typeof table

/** Every command of the editor. Toolbar, menus and keyboard take label, keys and condition from here. */
export const commands: Readonly<Record<CommandId, Command>> = table

/** In the order in which hosts are told their states. */
export const commandIds = Object.keys(table) as CommandId[]

export function isCommandId(id: string): id is CommandId {
  return Object.hasOwn(table, id)
}

/** The name that buttons and pictures carry: "draw_line" is "line", "undo" is "undo". */
export function commandKey(id: string): string {
  return id.length > 5 && id.startsWith('draw_') ? id.slice(5) : id
}

type Accelerator = readonly [command: CommandId, ...commandArguments: unknown[]]

/** What each key signature runs. */
export const accelerators: ReadonlyMap<string, Accelerator> = new Map<string, Accelerator>([
  ...commandIds.flatMap((id) => (commands[id].keys ?? []).map((key) => [key, [id]] as const)),
  ...ctrl('left').map((key) => [key, ['rotate', 5]] as const),
  ...ctrl('right').map((key) => [key, ['rotate', -5]] as const),
])
