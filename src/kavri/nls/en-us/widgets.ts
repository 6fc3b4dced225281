// biome-ignore-all lint/suspicious/noTemplateCurlyInString: placeholders of format()

export const nls_Shapes = {
  line: 'Line',
  arc: 'Arc',
  callout: 'Callout',
  dimensionLine: 'Dimension Line',
  measuringTape: 'Measuring Tape',
  polyArc: 'Connected Lines',
  closedPolyArc: 'Closed Shape',
  rect: 'Rectangle',
  square: 'Square',
  circle: 'Circle',
  ellipse: 'Ellipse',
  textBox: 'Text Box',
  text: 'Text',
  crosswalk: 'Crosswalk',
  street: 'Street',
  streetStraight: 'Straight',
  streetCurved: 'Curved',
  streetClosed: 'Closed',
  streetRoundabout: 'Roundabout',
  stripe: 'Stripe',
  parkingStalls: 'Parking Stalls',
  stairs: 'Stairs',
  counterTop: 'Counter Top',
  structure: 'Structure',
  view: 'View',
  lineDesc: 'Draw a line',
  arcDesc: 'Draw an arc',
  calloutDesc: 'Draw a callout (ALT/Option+C)',
  dimensionLineDesc: 'Draw a dimension line (ALT/Option+D)',
  measuringTapeDesc: 'Draw a measuring tape',
  polyArcDesc: 'Draw connected lines',
  closedPolyArcDesc: 'Draw a closed shape',
  rectDesc: 'Draw a rectangle',
  squareDesc: 'Draw a square',
  circleDesc: 'Draw a circle',
  ellipseDesc: 'Draw an ellipse',
  textBoxDesc: 'Draw a text box (ALT/Option+T)',
  crosswalkDesc: 'Draw a crosswalk',
  streetDesc: 'Draw a street',
  stripeDesc: 'Draw a stripe (ALT/Option+F)',
  parkingStallsDesc: 'Draw parking stalls',
  stairsDesc: 'Draw stairs',
  counterTopDesc: 'Draw a counter top',
  structureDesc: 'Draw a structure',
  structureMeasuredDesc: 'Draw a structure and enter measurements',
  viewDesc: 'Draw a view shape',
}

/**
 * The keys down to paleVioletRed are CSS color names in camel case, so lowercasing one gives a
 * valid CSS color: whiteSmoke becomes whitesmoke. Keep the key when rewording a label. transparent
 * is a CSS keyword without a hue, while moreColors and close are texts for commands, so code that
 * walks the keys to build swatches must leave those last two out.
 */
export const nlsColorPalette = {
  white: 'White',
  black: 'Black',
  whiteSmoke: 'White Smoke',
  lightGray: 'Light Gray',
  silver: 'Silver',
  gray: 'Gray',
  slateGray: 'Slate Gray',
  red: 'Red',
  darkRed: 'Dark Red',
  fireBrick: 'Fire Brick',
  salmon: 'Salmon',
  blue: 'Blue',
  dodgerBlue: 'Dodger Blue',
  lightSteelBlue: 'Light Steel Blue',
  lightBlue: 'Light Blue',
  midnightBlue: 'Midnight Blue',
  brown: 'Brown',
  saddleBrown: 'Saddle Brown',
  tan: 'Tan',
  wheat: 'Wheat',
  green: 'Green',
  darkGreen: 'Dark Green',
  oliveDrab: 'Olive Drab',
  darkSeaGreen: 'Dark Sea Green',
  yellow: 'Yellow',
  lemonChiffon: 'Lemon Chiffon',
  khaki: 'Khaki',
  gold: 'Gold',
  orange: 'Orange',
  coral: 'Coral',
  purple: 'Purple',
  darkSlateBlue: 'Dark Slate Blue',
  pink: 'Pink',
  paleVioletRed: 'Pale Violet Red',
  transparent: 'Transparent',
  moreColors: 'More Colors',
  close: 'Close',
}

/**
 * The limits stand in bare braces, {rowLimit} and {colLimit}, unlike the ${...} form of the grid
 * tables below; a replacement that looks for ${...} would pass over them. The two truncation texts
 * promise different things: surplus rows are not imported, surplus columns are merely not shown.
 * Three columns are the minimum although four targets are named (ID, X, Y, Description), so with a
 * three-column file one target has no column of its own. overwriteDataMsg quotes the button
 * captions "OK" and "Cancel", so it must change along with them.
 */
export const nls_XYMeasurement = {
  labelXPlus: 'X+',
  labelXMinus: 'X-',
  labelYPlus: 'Y+',
  labelYMinus: 'Y-',
  importMeasurements: 'Import Measurements from CSV File',
  unableToImportTitle: 'Unable to Import Measurements from File',
  unableToImportMsg: 'File does not contain valid CSV data.',
  noDataMsg: 'This file does not contain any data.',
  dataColumnErr: 'File must contain at least three data columns.',
  rowTruncationMsg: 'File contains too many rows. Only the first {rowLimit} rows will be imported.',
  colTruncationMsg:
    'This file has too many columns to display in the viewer. Only the first {colLimit} columns are shown.',
  nonNumericRowMsg: 'Rows with non-numeric X or Y values cannot be imported.',
  selectADifferentFile: 'Select a Different File',
  hasHeaderRow: 'This file has a header row',
  xyUnitOfMeasure: 'X-Y Unit of Measure',
  resetColumnMappings: 'Reset Column Mappings',
  importLabel: 'Import',
  cancel: 'Cancel',
  row: 'Row',
  column: 'Column',
  colId: 'ID',
  colX: 'X',
  colY: 'Y',
  colDescription: 'Description',
  overwriteData: 'Overwrite Existing Measurement Points?',
  overwriteDataMsg:
    'This operation will replace the existing measurement points for this shape. Click "OK" to continue, or "Cancel" to abort.',
}

/**
 * These are plain quoted strings, so ${refPt} and the like stay literal until a formatter fills
 * them; turning the quotes into backticks would make JavaScript evaluate them at load.
 * distanceErrorTxt states the geometry: two circles meet when the gap between their centers lies
 * between the difference and the sum of the radii. With reference points 10 apart, distances 3 and
 * 4 fail because 7 is less than 10, and 20 and 5 fail because 15 is more than 10. Where the
 * circles cross twice, Shaded or Unshaded tells the two crossings apart.
 */
export const nlsTriangulationNetworkMeasurementsGrid = {
  id: 'ID',
  description: 'Description',
  pt1: 'Pt 1',
  pt2: 'Pt 2',
  distance1: 'Distance 1',
  distance2: 'Distance 2',
  direction: 'Direction',
  shaded: 'Shaded',
  unshaded: 'Unshaded',
  visibleIdHint:
    'Enter an ID # or short description for this measurement point.\n\nPress Tab to move forward in the grid.',
  descriptionHint:
    'Describe the evidence located at this measurement point.\n\nPress Tab to move forward in the grid.  Press Shift + Tab to move backward.',
  pt1Hint:
    'Each reference point in the diagram is labeled with a letter. Select the letter corresponding to the first reference point from which the measurement was made.',
  pt2Hint:
    'Each reference point in the diagram is labeled with a letter. Select the letter corresponding to the second reference point from which the measurement was made.',
  distance1Hint: 'Enter the distance from reference point ${refPt} to the evidence.',
  distance2Hint: 'Enter the distance from reference point ${refPt} to the evidence.',
  directionHint:
    'Select Shaded or Unshaded to identify the evidence item&apos;s position relative to reference points ${refPt1} and ${refPt2}.',
  notEnoughRefPts: 'Not Enough Reference Points',
  notEnoughRefPtsTxt:
    'The triangulation measurement method requires at least two reference points.\n\nDismiss this dialog then place another reference point on the drawing and open the properties pane again.',
  distanceErrorTxt:
    'One, or both, distance values are incorrect for measurement point ${visibleId}.\n\nNo points of intersection exist between circles positioned at reference points ${pt1} and ${pt2} with radius values ${distance1} and ${distance2}.',
  outsideCanvasErrorTxt:
    'Measurement point ${visibleId} is not within the canvas limits.\n\nTry smaller distance values for reference points ${pt1} and ${pt2}.',
  rowPtError: '"Pt 1" and "Pt 2" cannot be the same.',
  distanceError: 'The distance value must be a valid non negative number.',
}

/**
 * stationLineIncrement holds a div with inline style, so it has to be inserted as markup; as plain
 * text the tags would be visible. Its answer of 0 stands for a line without segments, where a
 * station is one plain distance instead of N+M. Both errors name an inclusive upper limit, "no
 * larger than", so a value equal to ${val} is acceptable by their wording. directionMessage fits a
 * Left/Right choice and directionMessage2 an Up/Down choice, so the one used has to follow the
 * options on offer.
 */
export const nlsStationLineMarkerGrid = {
  markerId: 'ID',
  description: 'Description',
  station: 'Station',
  direction: 'Direction',
  distance: 'Distance',
  markerIdMessage: 'Enter the short descriptive text to be shown by the point in the diagram.',
  descriptionMessage: 'Describe the evidence located at the point.',
  stationMessage:
    'Enter the station distance as N+M where N is the station segment number and M is the distance into the segment.',
  stationMessage2: 'Enter the distance from the zero point along the station line.',
  stationNoIncrementMessage: 'Enter the distance from the zero point along the station line.',
  directionMessage:
    'Select Left or Right to indicate the direction of the station relative to the origin of the station line.',
  directionMessage2:
    'Select Up or Down to indicate the direction of the station relative to the origin of the station line.',
  distanceMessage: 'Enter the distance from the station line to the point.',
  stationLineIncrement:
    '<div style="margin-bottom: 7px;">If you divided the station line into segments, enter the segment length (in ${unitTxt}).</div>If all measurements were taken from the zero point, enter 0.',
  stationLineErrorMsg: 'The station value must be a numeric value no larger than ${val}.',
  distanceErrorMsg: 'The distance value must be a numeric value no larger than ${val}',
  outOfDiagramMessage:
    'This measurement point is outside the diagram boundaries. Please adjust the Distance and/or Station values.',
}

/**
 * The open-row texts form one question: openRowsMessage ends in a colon and expects the rows to be
 * listed after it, dropRowsMessage explains the result of dropping, and the last two entries are
 * the answers. Dropping has two outcomes by this wording: a new point disappears, whereas a
 * recorded point goes back to its earlier distances. Code behind dropRows has to keep both
 * promises, or the text must change with it.
 */
export const nlsXYMeasurementMarkerGrid = {
  markerId: 'ID',
  description: 'Description',
  x: 'X',
  y: 'Y',
  markerIdMessage: 'Enter the short descriptive text to be shown by the point in the diagram.',
  descriptionMessage: 'Describe the evidence located at the point.',
  xDistanceMessage: 'Enter the distance in the "X" direction from the shape to the point.',
  yDistanceMessage: 'Enter the distance in the "Y" direction from the shape to the point.',
  distanceErrorMsg: 'The distance value must be a numeric measurement no larger than ${val}.',
  outOfDiagramMessage:
    'This measurement point is outside the diagram boundaries. Please adjust the X and/or Y values.',
  openRowsTitle: 'Measurement Points Not Recorded',
  openRowsMessage: 'What is typed in these rows does not make a measurement point:',
  dropRowsMessage:
    'If you drop these rows, new points are removed, and recorded points keep the distances they had before.',
  correctRows: 'Correct',
  dropRows: 'Drop These Rows',
}

/**
 * The letters in parentheses repeat the compass labels above them, so a changed labelE or labelW
 * needs the same change in the direction options. Right pairs with E and Up with N, which assumes
 * a drawing with north at the top.
 */
export const nls_StationLine = {
  labelN: 'N',
  labelS: 'S',
  labelE: 'E',
  labelW: 'W',
  directionOptionRight: 'Right (E)',
  directionOptionLeft: 'Left (W)',
  directionOptionUp: 'Up (N)',
  directionOptionDown: 'Down (S)',
}

/**
 * The first four entries are lists of accepted spellings, the labels are single strings. Straight
 * and curly quote marks are both listed because keyboards and word processors produce different
 * ones. A spelling must stay in one list, since a shared one would make the unit ambiguous.
 * Compare whole unit words: "in" also begins "inch" and "m" begins "meters", so a prefix test
 * would leave letters behind.
 */
export const nlsMeasurement = {
  feet: ["'", '’', 'ft', 'feet'],
  inches: ['"', '”', 'in', 'inch', 'inches'],
  meters: ['m', 'meters'],
  centimeters: ['cm', 'centimeters'],
  feetAndInchesLabel: 'Feet and Inches',
  feetAndTenthsLabel: 'Feet and Tenths',
  metersLabel: 'Meters',
}

/**
 * The keys describe the stripe geometry and the labels give the trade names, so horizontal reads
 * "Standard" and vertical reads "Continental". Look a type up by key, not by its label.
 */
export const nlsCrosswalkStripeTypeSelector = {
  tooltip: 'Select crosswalk stripe type',
  horizontal: 'Standard',
  vertical: 'Continental',
  dashed: 'Dashed',
  zebra: 'Zebra',
  ladder: 'Ladder',
}

/**
 * Label and key part ways at raisedDepressed, which is shown as "Wide". noDivider is a real choice
 * with its own text, so an absent divider need not be handled as a missing label.
 */
export const nlsLaneDividerSelector = {
  noDivider: 'None',
  raisedDepressed: 'Wide',
  painted: 'Painted',
  twoWayLeftTurnLane: '2-Way Left Turn Lane',
  grass: 'Grass',
}

/**
 * underline here is a box style, separate from the font style of the same name in nlsTextStyle;
 * the two can be reworded independently.
 */
export const nlsCalloutBoxTypeSelector = {
  tooltip: 'Select callout box type',
  box: 'Box',
  underline: 'Underline',
  bare: 'Bare',
}

/**
 * Beware of the word "Standard": the key standard shows "Straight", while "Standard Parallel"
 * belongs to parallel1. The number in the parallel keys separates the regular from the compact
 * stall.
 */
export const nlsParkingStallStyleSelector = {
  standard: 'Straight',
  parallel1: 'Standard Parallel',
  parallel2: 'Compact Parallel',
}

/**
 * The keys equal the CSS text-align values left, center and right.
 */
export const nlsTextHorizontalAlignSelector = {
  tooltip: 'Select horizontal alignment',
  left: 'Left',
  center: 'Center',
  right: 'Right',
}

/**
 * The central choice is middle here but center in the horizontal table, as in CSS, so one key
 * cannot serve both tables.
 */
export const nlsTextVerticalAlignSelector = {
  tooltip: 'Select vertical alignment',
  top: 'Top',
  middle: 'Middle',
  bottom: 'Bottom',
}

export const nlsViewSelector = {
  diagramLabel: 'Diagram',
  allViewsLabel: 'All Views',
  viewLabel: 'View',
}

/**
 * itemId is written "Id", whereas the measurement grids use "ID"; a search for one spelling misses
 * the other.
 */
export const nlsEvidenceTree = {
  listId: 'List',
  itemId: 'Id',
  code: 'Code',
  name: 'Name',
  desc: 'Description',
}

/**
 * The shortcuts are mere text. Rebinding a key elsewhere leaves these tooltips stale, so change
 * both together; Shift is what separates previous from next.
 */
export const nlsChangeAspect = {
  next: 'Next Aspect',
  previous: 'Previous Aspect',
  nextTooltip: 'Click to change to the next aspect (ALT+O)',
  previousTooltip: 'Click to change to the previous aspect (ALT+Shift+O)',
}

/**
 * The vertical and horizontal tooltips speak of the selected shapes in the plural, so they suit a
 * flip applied to the whole selection. over names no axis and speaks of orientation instead.
 */
export const nlsFlipButton = {
  vertical: 'Flip Vertical',
  verticalTooltip: 'Click to flip selected shapes vertically',
  horizontal: 'Flip Horizontal',
  horizontalTooltip: 'Click to flip selected shapes horizontally',
  over: 'Change Orientation',
  overTooltip: 'Click to change orientation',
}

export const nlsDirectionOfTravelSelector = {
  label: 'Change Direction of Travel',
  tooltip: 'Click to change direction of travel.',
}

export const nlsPocketDoorFlipSelector = {
  label: 'Flip',
  tooltip: 'Flip the pocket to the other side of the opening',
}

export const nlsTextPositionSelector = {
  label: 'Change Position',
  tooltip: 'Click to reposition text',
}

/**
 * Prompt and error share one wording, so the error repeats what to enter instead of saying what
 * was wrong. They stay separate keys so that either can be changed alone.
 */
export const nlsDegreeSpinner = {
  promptMessage: 'Enter a value in degrees',
  errorMessage: 'Enter a value in degrees',
}

export const nlsMeasurementSpinner = {
  promptMessage: 'Enter a value in feet or meters',
  errorMessage: 'Enter a value in feet or meters',
}

export const nlsMeasurementTextBox = {
  promptMessage: 'Enter a value in feet or meters',
  errorMessage: 'Enter a value in feet or meters',
  rangeMessage: 'Value must be between @min and @max',
}

/**
 * unsureMessage covers input such as 3,456, where the comma may group thousands (3456) or mark
 * decimals (3.456). The value is put back to the user, with both unambiguous spellings offered.
 * The other texts separate three refusals: outside the numeric range, a shape pushed off the
 * diagram, and a value the shape itself does not take.
 */
export const nlsNumberSpinner = {
  rangeMessage: 'Value must be between @min and @max',
  outsideMessage: 'With this value the shape would leave the diagram',
  refusedMessage: 'The shape cannot take this value',
  unsureMessage: 'A comma before three digits can mean two things. Write 3.456 or 3456.',
}

export const nlsTextStyle = {
  bold: 'Bold',
  italic: 'Italic',
  underline: 'Underline',
}

export const nlsActionButton = {
  tooltip: 'Click to edit shape properties.',
}

export const nlsAlignToGridButton = {
  alignRulersAndGrid: 'Align Rulers and Grid',
}

export const nlsLaneDeleteButton = {
  removeLane: 'Remove',
}

export const nlsLinePatternSelector = {
  tooltip: 'Select line pattern',
}

export const nlsStripePatternSelector = {
  tooltip: 'Select stripe pattern',
}

/**
 * This is about how the arrow looks; where it sits is the subject of nlsTerminatorTypeSelector at
 * the end.
 */
export const nlsTerminatorStyleSelector = {
  tooltip: 'Select arrow style',
}

/**
 * Maps a one-based number to a capital letter: 1 gives "A", 3 gives "C", 26 gives "Z". There is no
 * entry for 0 or for 27 and above, so such a lookup yields undefined and the caller must keep
 * within range. A zero-based index needs 1 added first.
 */
export const nlsLetters = {
  1: 'A',
  2: 'B',
  3: 'C',
  4: 'D',
  5: 'E',
  6: 'F',
  7: 'G',
  8: 'H',
  9: 'I',
  10: 'J',
  11: 'K',
  12: 'L',
  13: 'M',
  14: 'N',
  15: 'O',
  16: 'P',
  17: 'Q',
  18: 'R',
  19: 'S',
  20: 'T',
  21: 'U',
  22: 'V',
  23: 'W',
  24: 'X',
  25: 'Y',
  26: 'Z',
}

/**
 * Type means placement here, not shape, as the tooltip shows.
 */
export const nlsTerminatorTypeSelector = {
  tooltip: 'Select arrow placement',
}
