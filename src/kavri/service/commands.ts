/*
 * Describes each editor command once, as data, and derives everything else from that table: the id
 * type, the ordered id list, argument checks, short names and the map from key signatures to
 * commands. Nothing is published here; an entry only names the topic and the fixed first argument
 * that a caller is to send. Small builder functions fill in what families of commands share, such
 * as being long-running or starting disabled. The table is evaluated when the module loads, so the
 * label texts must be in place by then and don't follow a later change. The id list has to exist
 * before the key map, which walks it.
 */
import type { AlignKind } from '../diagram/transactor/alignment'
import { nls } from '../nls'
import type { ToolName } from '../shape/ShapeFactory'
import { Topic } from '../tenum'
import type { Channel } from '../topic'
import { isNumeric } from '../utility/Utility'

/**
 * Only the topic is required. An absent flag counts as false, and an absent "takes" means that
 * checkArguments accepts whatever it is given. "takes" goes by position and covers the caller's
 * own arguments, not the subTopic: "rotate" takes a number from its caller, while "rotateLeft45"
 * carries its 45 as subTopic and declares none.
 */
export interface Command {
  /** The channel on which the command is published. */
  topic: Channel
  /** Published ahead of the caller's arguments. */
  subTopic?: string | number
  /** What its arguments must be, as far as they are numbers; one that is "numeric" may come as text. */
  takes?: readonly ('number' | 'number?' | 'numeric' | 'any')[]
  /** Runs on until an end message names it. */
  longRunning?: boolean
  /** It only shows the drawing otherwise: whatever is under way goes on. */
  isLook?: boolean
  /** Stays off until the engine enables it. */
  startsDisabled?: boolean
  /** The text of its button or menu item. */
  label?: string
  /** Key signatures that run it. */
  keys?: readonly string[]
}

/**
 * Gives the same shortcut twice, for the Control key and for the Command key of a Mac: ctrl('z')
 * yields "ctrl+z" and "meta+z". Further modifiers belong in the argument, so ctrl('shift+]')
 * yields "ctrl+shift+]" and "meta+shift+]". Where the two platforms differ, as for redo, the
 * signatures are written out instead.
 */
const ctrl = (key: string) => [`ctrl+${key}`, `meta+${key}`] as const

/** Some use the pointer as a tool does, and draw no shape. */
type Drawn = ToolName | 'stripeEraser' | 'selectRectangle' | 'zoomToSelectRectangle'

/**
 * Drawing tools share one topic and are told apart by subTopic alone. "more" is spread last, so it
 * adds to the defaults and could also override them: the zoom rectangle gains isLook this way and
 * stays longRunning. Without a label, as for "draw_symbol", the field is present but undefined.
 */
const draw = (subTopic: Drawn, label?: string, more: Partial<Command> = {}): Command => ({
  topic: Topic.cmdDraw,
  subTopic,
  longRunning: true,
  label,
  ...more,
})

/** A command that is off until something stands in the drawing for it to work on. */
const offAtFirst = (topic: Channel, label?: string, more: Partial<Command> = {}): Command => ({
  topic,
  label,
  startsDisabled: true,
  ...more,
})
/**
 * The side is typed as the capitalized form of an AlignKind, so a side that the alignment code
 * doesn't know fails to compile. align('Top', …) publishes on cmdAlign with "Top" as its first
 * argument, and like the other commands built by offAtFirst it starts disabled.
 */
const align = (side: Capitalize<AlignKind>, label: string) =>
  offAtFirst(Topic.cmdAlign, label, { subTopic: side })
/** Degrees, positive to the left. */
const rotate = (degrees: number, label?: string) => offAtFirst(Topic.cmdRotate, label, { subTopic: degrees })

/**
 * "satisfies" checks each entry against Command but keeps the exact keys, from which CommandId is
 * made; annotating the constant as a Record would widen them to string. The order of entries
 * matters, since commandIds repeats it and hosts are told states in that order. Two ids may share
 * a topic and still differ: "changeOrientation" and "nextAspect" both publish cmdNextAspect, but
 * only the latter starts disabled and has a key. The ids are also matched as plain strings by
 * isCommandId, so renaming one changes which strings are accepted.
 */
const table = {
  cut: offAtFirst(Topic.cmdCut, nls.core.cut, { keys: ctrl('x') }),
  copy: offAtFirst(Topic.cmdCopy, nls.core.copy, { keys: ctrl('c') }),
  paste: offAtFirst(Topic.cmdPaste, nls.core.paste, { keys: ctrl('v') }),
  delete: offAtFirst(Topic.cmdDelete, nls.nlsToolbar.deleteSelectedShapes, { keys: ['del'] }),
  undo: offAtFirst(Topic.cmdUndo, nls.core.undo, { keys: ctrl('z') }),
  redo: offAtFirst(Topic.cmdRedo, nls.core.redo, { keys: ['ctrl+y', 'meta+shift+z'] }),

  draw_textBox: draw('textBox', nls.nls_Shapes.textBoxDesc, { keys: ['alt+t'] }),
  draw_callout: draw('callout', nls.nls_Shapes.calloutDesc, { keys: ['alt+c'] }),
  draw_dimensionLine: draw('dimensionLine', nls.nls_Shapes.dimensionLineDesc, { keys: ['alt+d'] }),
  draw_measuringTape: draw('measuringTape', nls.nls_Shapes.measuringTapeDesc),
  draw_streetStraight: draw('streetStraight', nls.nls_Shapes.streetStraight, { keys: ['alt+s'] }),
  draw_streetRoundabout: draw('streetRoundabout', nls.nls_Shapes.streetRoundabout),
  draw_streetClosed: draw('streetClosed', nls.nls_Shapes.streetClosed),
  draw_streetCurved: draw('streetCurved', nls.nls_Shapes.streetCurved),
  draw_freeStripe: draw('freeStripe', nls.nls_Shapes.stripeDesc, { keys: ['alt+f'] }),
  draw_crosswalk: draw('crosswalk', nls.nls_Shapes.crosswalkDesc),
  draw_parkingStalls: draw('parkingStalls', nls.nls_Shapes.parkingStallsDesc),
  draw_structure: draw('structure', nls.nls_Shapes.structureDesc),
  draw_structureMeasured: draw('structureMeasured', nls.nls_Shapes.structureMeasuredDesc),
  draw_stairs: draw('stairs', nls.nls_Shapes.stairsDesc),
  draw_counterTop: draw('counterTop', nls.nls_Shapes.counterTopDesc),
  draw_line: draw('line', nls.nls_Shapes.line, { keys: ['alt+l'] }),
  draw_rect: draw('rect', nls.nls_Shapes.rect, { keys: ['alt+r'] }),
  draw_arc: draw('arc', nls.nls_Shapes.arc),
  draw_polyArc: draw('polyArc', nls.nls_Shapes.polyArc),
  draw_closedPolyArc: draw('closedPolyArc', nls.nls_Shapes.closedPolyArc),
  draw_ellipse: draw('ellipse', nls.nls_Shapes.ellipse),
  draw_square: draw('square', nls.nls_Shapes.square),
  draw_circle: draw('circle', nls.nls_Shapes.circle),
  draw_stripeEraser: draw('stripeEraser', nls.nlsToolbar.stripeEraser, { keys: ['alt+e'] }),
  draw_view: draw('view', nls.nlsToolbar.drawViewRect),
  draw_symbol: draw('symbolLinear'),

  abortCurrentDraw: { topic: Topic.drawCancel },
  abortCommand: { topic: Topic.cmdCancel },
  imageImport: {
    topic: Topic.cmdImageImport,
    label: nls.nlsToolbar.imageImport,
    takes: ['any', 'number?', 'number?'],
  },
  importImageFile: { topic: Topic.cmdImportImageFile },
  importKMLFile: { topic: Topic.cmdImportKMLFile },
  textSmaller: offAtFirst(Topic.cmdTextMakeSmaller, nls.nlsToolbar.decreaseTextSize, {
    keys: ctrl('shift+<'),
  }),
  textLarger: offAtFirst(Topic.cmdTextMakeLarger, nls.nlsToolbar.increaseTextSize, {
    keys: ctrl('shift+>'),
  }),
  zoomIn: {
    topic: Topic.zoomIn,
    label: nls.nlsToolbar.zoomIn,
    // American and Arabic keyboards have "+" above "=".
    keys: [...ctrl('+'), ...ctrl('shift++')],
    isLook: true,
  },
  zoomOut: { topic: Topic.zoomOut, label: nls.nlsToolbar.zoomOut, keys: ctrl('-'), isLook: true },
  zoomToFit: { topic: Topic.zoomToFit, label: nls.nlsToolbar.zoomToFit, keys: ctrl('0'), isLook: true },
  eraseAndStartOver: { topic: Topic.cmdEraseAndStartOver, label: nls.nlsToolbar.eraseAndStartOver },
  enableGrid: { topic: Topic.enableGrid, label: nls.nlsToolbar.gridDesc },
  enableAutoDrawUI: { topic: Topic.enableAutoDrawUI, label: nls.nlsToolbar.toggleAutoDraw },
  refreshTemplateManager: { topic: Topic.refreshTemplateManager },

  bringToFront: offAtFirst(Topic.cmdShapeBringToFront, nls.nlsToolbar.bringToFront, {
    keys: ctrl('shift+]'),
  }),
  sendToBack: offAtFirst(Topic.cmdShapeSendToBack, nls.nlsToolbar.sendToBack, {
    keys: ctrl('shift+['),
  }),
  group: offAtFirst(Topic.cmdGroup, nls.nlsToolbar.group, { keys: ctrl('g') }),
  ungroup: offAtFirst(Topic.cmdUngroupSelected, nls.nlsToolbar.ungroup, { keys: ctrl('u') }),
  toggleStretching: offAtFirst(Topic.cmdToggleStretchHandles, nls.core.stretchable),
  toggleResizing: offAtFirst(Topic.cmdToggleResizeHandles, nls.core.showSizingHandles),
  flipVertical: offAtFirst(Topic.cmdFlipVertical, nls.nlsToolbar.flipVertical),
  flipHorizontal: offAtFirst(Topic.cmdFlipHorizontal, nls.nlsToolbar.flipHorizontal),
  changeOrientation: { topic: Topic.cmdNextAspect },
  nextAspect: offAtFirst(Topic.cmdNextAspect, nls.nlsToolbar.nextAspect, { keys: ['alt+o'] }),
  previousAspect: offAtFirst(Topic.cmdPreviousAspect, nls.nlsToolbar.previousAspect, {
    keys: ['alt+shift+o'],
  }),
  align_Top: align('Top', nls.nlsToolbar.top),
  align_Bottom: align('Bottom', nls.nlsToolbar.bottom),
  align_Right: align('Right', nls.nlsToolbar.right),
  align_Left: align('Left', nls.nlsToolbar.left),
  align_Middle: align('Middle', nls.nlsToolbar.middle),
  align_Center: align('Center', nls.nlsToolbar.center),
  editProperties: offAtFirst(Topic.cmdEditProperties, nls.nlsToolbar.editShapeProperties),
  rotate: offAtFirst(Topic.cmdRotate, nls.nlsToolbar.rotate, { takes: ['number'] }),
  rotateCounterClockwise: rotate(15),
  rotateClockwise: rotate(-15),
  rotateRight10: rotate(-10, nls.nlsToolbar.rotateRight10),
  rotateRight45: rotate(-45, nls.nlsToolbar.rotateRight45),
  rotateRight90: rotate(-90, nls.nlsToolbar.rotateRight90),
  rotateLeft10: rotate(10, nls.nlsToolbar.rotateLeft10),
  rotateLeft45: rotate(45, nls.nlsToolbar.rotateLeft45),
  rotateLeft90: rotate(90, nls.nlsToolbar.rotateLeft90),
  rotate180: rotate(180, nls.nlsToolbar.rotate180),
  editText: offAtFirst(Topic.cmdTextEdit, undefined, { longRunning: true }),

  draw_selectRectangle: draw('selectRectangle', nls.nlsToolbar.drawSelectionRectangle),
  draw_zoomToSelectRectangle: draw('zoomToSelectRectangle', nls.nlsToolbar.drawZoomToSelectRectangle, {
    isLook: true,
  }),
  selectAll: { topic: Topic.shapeSelectAll, label: nls.nlsToolbar.selectAll2, keys: ctrl('a') },
  applyTemplate: { topic: Topic.cmdTemplateSelect, takes: ['any', 'number?'] },
  addImageAttachmentSymbol: { topic: Topic.cmdAddImageAttachment },
  addDocumentAttachmentSymbol: { topic: Topic.cmdAddDocumentAttachment },
  addVideoAttachmentSymbol: { topic: Topic.cmdAddVideoAttachment },
  printDiagram: { topic: Topic.cmdPrintDiagram, label: nls.nlsToolbar.printDiagram },

  requestCasebookLocation: { topic: Topic.cmdRequestCasebookLocation },
  setLocation: { topic: Topic.cmdSetMapLocation },
  requestLocation: { topic: Topic.cmdRequestLocation, label: nls.core.setLocation },
  requestMap: { topic: Topic.cmdRequestMap, label: nls.core.getMap },
  requestAutoDraw: { topic: Topic.cmdRequestAutoDraw },
  deleteAutoDrawShapes: { topic: Topic.cmdDeleteAutoDrawShapes },
  setMapService: { topic: Topic.cmdSetMapService },
  configureMapService: { topic: Topic.cmdConfigureMapService, label: nls.nlsToolbar.mapConfigureLabel },
  setDataSource: { topic: Topic.cmdSetDataSource },
  setMapOpacity: { topic: Topic.cmdSetMapOpacity, takes: ['numeric'] },
  removeMap: { topic: Topic.cmdRemoveMap, label: nls.nlsToolbar.removeMapLabel },
  refreshMap: { topic: Topic.cmdRefreshMap, label: nls.core.refreshMap },
  getMap: { topic: Topic.cmdGetMap },

  pan: { topic: Topic.pan, takes: ['number', 'number'], isLook: true },
  move: { topic: Topic.cmdOffset, takes: ['number', 'number'] },
  showErrorLog: { topic: Topic.cmdShowErrorLog, label: nls.nlsToolbar.helpErrorlog },

  activateView: { topic: Topic.cmdActivateView },
  deactivateView: { topic: Topic.cmdDeactivateView },
  addView: { topic: Topic.cmdAddView, label: nls.nlsToolbar.viewCaptureArea },
  deleteView: { topic: Topic.cmdDeleteView },
  deleteActiveView: offAtFirst(Topic.cmdDeleteActiveView, nls.nlsToolbar.viewDelete),
  renameView: offAtFirst(Topic.cmdRenameView, nls.nlsToolbar.viewRename, { longRunning: true }),
  resizeView: offAtFirst(Topic.cmdResizeView, nls.nlsToolbar.viewResize, { longRunning: true }),
  setViewSuppressMap: offAtFirst(Topic.cmdSetViewSuppressMap, nls.nlsToolbar.viewShowMap),
  setPrimaryView: { topic: Topic.cmdSetPrimaryView },

  exportImage: { topic: Topic.cmdExportImage, label: nls.nlsToolbar.exportAsImage },
  showLayer: { topic: Topic.cmdShowLayer },
  hideLayer: { topic: Topic.cmdHideLayer },
  saveDiagram: { topic: Topic.cmdSaveDiagram, label: nls.nlsToolbar.saveDiagram },
  copyDrawing: { topic: Topic.cmdCopyDrawing, label: nls.nlsToolbar.copyDrawing },
  throwTestException: { topic: Topic.cmdThrowTestException },
  loadDiagramFile: { topic: Topic.cmdLoadDiagramFile, label: nls.nlsToolbar.loadDiagram },
  manageTemplates: { topic: Topic.cmdManageTemplates, label: nls.nlsToolbar.manageTemplates },
  openOptions: { topic: Topic.cmdOpenOptions, label: nls.nlsToolbar.openOptions },
} satisfies Record<string, Command>

/**
 * Grows and shrinks with the table: a new entry is a valid id at once, and code that names a
 * removed one no longer compiles.
 */
export type CommandId = keyof typeof table

/** Every command of the editor. Toolbar, menus and keyboard take label, keys and condition from here. */
export const commands: Readonly<Record<CommandId, Command>> = table

/** In the order in which hosts are told their states. */
export const commandIds = Object.keys(table) as CommandId[]

/**
 * Narrows a string that comes from outside the type system, such as one a host passes, so that it
 * can index the commands. Call it before using such a string: for an unknown id the lookup gives
 * undefined, and reading a field of that throws.
 */
export function isCommandId(id: string): id is CommandId {
  // Looks at own properties only. With the "in" operator, inherited names such as "toString" or
  // "constructor" would pass for commands.
  return Object.hasOwn(table, id)
}

/** Throws where the command would reckon with something that is no finite number. */
export function checkArguments(id: CommandId, values: readonly unknown[]): void {
  // Walks the declared kinds, not the values passed. A required argument that is missing is
  // therefore caught as undefined, while surplus arguments go unchecked. For "move", which takes
  // two numbers, the values [3] pass at index 0 and fail at index 1 with "Argument 2 must be a
  // number." The first mismatch ends the check.
  commands[id].takes?.forEach((kind, index) => {
    // Reads undefined when the caller passed fewer values than are declared; the next line accepts
    // that only for "any" and "number?".
    const value = values[index]
    // Number.isFinite converts nothing, so the text "5" fails here just as NaN and Infinity do.
    // The loose comparison lets both null and undefined stand for an omitted "number?"; a
    // "number?" that is given must still be finite.
    if (kind === 'any' || (kind === 'number?' && value == null) || Number.isFinite(value)) return
    // Text gets a second chance only for "numeric", as with the opacity of "setMapOpacity". The
    // value is not converted, so whoever receives the command still gets the text.
    if (kind === 'numeric' && isNumeric(value)) return
    // Counts from one, as a reader of the message would: index 0 is reported as argument 1.
    throw new Error(`Argument ${index + 1} must be a number.`)
  })
}

/** The name that buttons and pictures carry: "draw_line" is "line", "undo" is "undo". */
export function commandKey(id: string): string {
  // The prefix "draw_" is five characters long. The length test keeps a bare "draw_" as it is,
  // which would otherwise become an empty name. Other prefixes stay, so "align_Top" remains
  // "align_Top". The result can't always be turned back into an id, because it no longer shows
  // whether a prefix was there.
  return id.length > 5 && id.startsWith('draw_') ? id.slice(5) : id
}

/**
 * A command id followed by the arguments to run it with. Signatures taken from the table give the
 * id alone, such as ["undo"]; the arrow keys add an argument, so that "ctrl+left" gives ["rotate",
 * 5], five degrees to the left, and "ctrl+right" gives the same with -5. In the Map built from
 * these pairs a signature that occurs twice keeps its last entry, so a key given to two commands
 * would silently run only the later one.
 */
type Accelerator = readonly [command: CommandId, ...commandArguments: unknown[]]

/** What each key signature runs. */
export const accelerators: ReadonlyMap<string, Accelerator> = new Map<string, Accelerator>([
  ...commandIds.flatMap((id) => (commands[id].keys ?? []).map((key) => [key, [id]] as const)),
  ...ctrl('left').map((key) => [key, ['rotate', 5]] as const),
  ...ctrl('right').map((key) => [key, ['rotate', -5]] as const),
])
