// biome-ignore-all lint/suspicious/noTemplateCurlyInString: placeholders of format()

export const nls_Shapes = {
  line: 'Línea',
  arc: 'Arco',
  callout: 'Llamada',
  dimensionLine: 'Línea de cota',
  measuringTape: 'Cinta métrica',
  polyArc: 'Líneas unidas',
  closedPolyArc: 'Forma cerrada',
  rect: 'Rectángulo',
  square: 'Cuadrado',
  circle: 'Círculo',
  ellipse: 'Elipse',
  textBox: 'Cuadro de texto',
  text: 'Texto',
  crosswalk: 'Paso de peatones',
  street: 'Calle',
  streetStraight: 'Recta',
  streetCurved: 'Curva',
  streetClosed: 'Cerrada',
  streetRoundabout: 'Glorieta',
  stripe: 'Marca vial',
  parkingStalls: 'Aparcamiento',
  stairs: 'Escalera',
  counterTop: 'Encimera',
  structure: 'Estructura',
  view: 'Vista',
  lineDesc: 'Dibujar una línea',
  arcDesc: 'Dibujar un arco',
  calloutDesc: 'Dibujar una llamada (ALT/Option+C)',
  dimensionLineDesc: 'Dibujar una línea de cota (ALT/Option+D)',
  measuringTapeDesc: 'Dibujar una cinta métrica',
  polyArcDesc: 'Dibujar líneas unidas',
  closedPolyArcDesc: 'Dibujar una forma cerrada',
  rectDesc: 'Dibujar un rectángulo',
  squareDesc: 'Dibujar un cuadrado',
  circleDesc: 'Dibujar un círculo',
  ellipseDesc: 'Dibujar una elipse',
  textBoxDesc: 'Dibujar un cuadro de texto (ALT/Option+T)',
  crosswalkDesc: 'Dibujar un paso de peatones',
  streetDesc: 'Dibujar una calle',
  stripeDesc: 'Dibujar una marca vial (ALT/Option+F)',
  parkingStallsDesc: 'Dibujar plazas de aparcamiento',
  stairsDesc: 'Dibujar una escalera',
  counterTopDesc: 'Dibujar una encimera',
  structureDesc: 'Dibujar una estructura',
  structureMeasuredDesc: 'Dibujar una estructura y escribir sus medidas',
  viewDesc: 'Dibujar una vista',
}

/**
 * The keys stay in English because they are the lookup names; only the texts on the right are
 * translated. Several labels are descriptions, not literal renderings: tan is "Canela" and
 * saddleBrown is "Marrón cuero". Matching a color by its label would therefore fail across
 * languages, so store and compare keys. "Azul Dodger" keeps the proper name.
 */
export const nlsColorPalette = {
  white: 'Blanco',
  black: 'Negro',
  whiteSmoke: 'Blanco humo',
  lightGray: 'Gris claro',
  silver: 'Plata',
  gray: 'Gris',
  slateGray: 'Gris pizarra',
  red: 'Rojo',
  darkRed: 'Rojo oscuro',
  fireBrick: 'Rojo ladrillo',
  salmon: 'Salmón',
  blue: 'Azul',
  dodgerBlue: 'Azul Dodger',
  lightSteelBlue: 'Azul acero claro',
  lightBlue: 'Azul claro',
  midnightBlue: 'Azul medianoche',
  brown: 'Marrón',
  saddleBrown: 'Marrón cuero',
  tan: 'Canela',
  wheat: 'Trigo',
  green: 'Verde',
  darkGreen: 'Verde oscuro',
  oliveDrab: 'Verde oliva',
  darkSeaGreen: 'Verde mar oscuro',
  yellow: 'Amarillo',
  lemonChiffon: 'Amarillo limón claro',
  khaki: 'Caqui',
  gold: 'Oro',
  orange: 'Naranja',
  coral: 'Coral',
  purple: 'Morado',
  darkSlateBlue: 'Azul pizarra oscuro',
  pink: 'Rosa',
  paleVioletRed: 'Rojo violeta pálido',
  transparent: 'Transparente',
  moreColors: 'Más colores',
  close: 'Cerrar',
}

/**
 * {rowLimit} and {colLimit} keep their English names inside the Spanish sentences, because code
 * fills them by name; a translated token would reach the user unfilled. Here the numbers follow
 * "las primeras", with the noun left out, so the sentence reads well for plural counts.
 * overwriteDataMsg quotes "Aceptar" and "Cancelar": the second matches cancel in this table, while
 * the caption "Aceptar" has no entry here and must agree with the button that the dialog really
 * shows.
 */
export const nls_XYMeasurement = {
  labelXPlus: 'X+',
  labelXMinus: 'X-',
  labelYPlus: 'Y+',
  labelYMinus: 'Y-',
  importMeasurements: 'Importar mediciones de un archivo CSV',
  unableToImportTitle: 'No se pueden importar las mediciones del archivo',
  unableToImportMsg: 'El archivo no contiene datos CSV válidos.',
  noDataMsg: 'Este archivo no contiene datos.',
  dataColumnErr: 'El archivo debe tener al menos tres columnas de datos.',
  rowTruncationMsg: 'El archivo tiene demasiadas filas. Solo se importarán las primeras {rowLimit}.',
  colTruncationMsg:
    'Este archivo tiene demasiadas columnas para el visor. Solo se muestran las primeras {colLimit}.',
  nonNumericRowMsg: 'No se pueden importar filas con valores X o Y no numéricos.',
  selectADifferentFile: 'Seleccionar otro archivo',
  hasHeaderRow: 'Este archivo tiene una fila de encabezado',
  xyUnitOfMeasure: 'Unidad de medida X-Y',
  resetColumnMappings: 'Restablecer la asignación de columnas',
  importLabel: 'Importar',
  cancel: 'Cancelar',
  row: 'Fila',
  column: 'Columna',
  colId: 'ID',
  colX: 'X',
  colY: 'Y',
  colDescription: 'Descripción',
  overwriteData: '¿Sobrescribir los puntos de medición existentes?',
  overwriteDataMsg:
    'Esta operación sustituirá los puntos de medición de esta forma. Haga clic en "Aceptar" para continuar o en "Cancelar" para desistir.',
}

/**
 * Word order differs from the English table, which named placeholders permit: in distanceErrorTxt
 * ${visibleId} comes in the middle of the first clause, and the radii still follow the centers.
 * Each name must survive translation exactly. ${pt1} pairs with ${distance1} and ${pt2} with
 * ${distance2}; with radii 3 and 4 around points 10 apart the circles miss each other, since 3 + 4
 * is 7. The hints name Sombreado and Sin sombrear, so they have to follow the shaded and unshaded
 * labels if those change. The \n\n pairs part the explanation from the instruction.
 */
export const nlsTriangulationNetworkMeasurementsGrid = {
  id: 'ID',
  description: 'Descripción',
  pt1: 'Pt 1',
  pt2: 'Pt 2',
  distance1: 'Distancia 1',
  distance2: 'Distancia 2',
  direction: 'Dirección',
  shaded: 'Sombreado',
  unshaded: 'Sin sombrear',
  visibleIdHint:
    'Escriba un número de ID o una descripción breve para este punto de medición.\n\nPulse Tab para avanzar en la tabla.',
  descriptionHint:
    'Describa el indicio situado en este punto de medición.\n\nPulse Tab para avanzar en la tabla. Pulse Mayús + Tab para retroceder.',
  pt1Hint:
    'Cada punto de referencia del diagrama lleva una letra. Seleccione la letra del primer punto de referencia desde el que se midió.',
  pt2Hint:
    'Cada punto de referencia del diagrama lleva una letra. Seleccione la letra del segundo punto de referencia desde el que se midió.',
  distance1Hint: 'Escriba la distancia desde el punto de referencia ${refPt} hasta el indicio.',
  distance2Hint: 'Escriba la distancia desde el punto de referencia ${refPt} hasta el indicio.',
  directionHint:
    'Seleccione Sombreado o Sin sombrear para indicar la posición del indicio respecto a los puntos de referencia ${refPt1} y ${refPt2}.',
  notEnoughRefPts: 'Faltan puntos de referencia',
  notEnoughRefPtsTxt:
    'El método de triangulación requiere al menos dos puntos de referencia.\n\nCierre este cuadro, coloque otro punto de referencia en el dibujo y abra de nuevo el panel de propiedades.',
  distanceErrorTxt:
    'Una de las distancias del punto de medición ${visibleId}, o ambas, son incorrectas.\n\nNo hay intersección entre los círculos con centro en los puntos de referencia ${pt1} y ${pt2} y radios ${distance1} y ${distance2}.',
  outsideCanvasErrorTxt:
    'El punto de medición ${visibleId} queda fuera de los límites del lienzo.\n\nPruebe con distancias menores para los puntos de referencia ${pt1} y ${pt2}.',
  rowPtError: '"Pt 1" and "Pt 2" cannot be the same.',
  distanceError: 'La distancia debe ser un número válido no negativo.',
}

/**
 * stationLineIncrement keeps the same div markup as in English, so translators may touch the words
 * but not the tag, its style or ${unitTxt}. N+M also stays as it is, because it is the input
 * notation and not a word. "Tramo" is the term for a segment in both stationMessage and
 * stationLineIncrement; using two different words would hide that they refer to the same division.
 * stationMessage2 and stationNoIncrementMessage carry equal texts under separate keys, so a
 * correction to one has to be made in the other as well.
 */
export const nlsStationLineMarkerGrid = {
  markerId: 'ID',
  description: 'Descripción',
  station: 'Estación',
  direction: 'Dirección',
  distance: 'Distancia',
  markerIdMessage: 'Escriba el texto breve que se mostrará junto al punto en el diagrama.',
  descriptionMessage: 'Describa el indicio situado en el punto.',
  stationMessage:
    'Escriba la distancia de la estación como N+M, donde N es el número del tramo y M la distancia dentro del tramo.',
  stationMessage2: 'Escriba la distancia desde el punto cero a lo largo de la línea de estaciones.',
  stationNoIncrementMessage: 'Escriba la distancia desde el punto cero a lo largo de la línea de estaciones.',
  directionMessage:
    'Seleccione Izquierda o Derecha para indicar la dirección de la estación respecto al origen de la línea de estaciones.',
  directionMessage2:
    'Seleccione Arriba o Abajo para indicar la dirección de la estación respecto al origen de la línea de estaciones.',
  distanceMessage: 'Escriba la distancia desde la línea de estaciones hasta el punto.',
  stationLineIncrement:
    '<div style="margin-bottom: 7px;">Si dividió la línea de estaciones en tramos, escriba la longitud del tramo (en ${unitTxt}).</div>Si todas las medidas se tomaron desde el punto cero, escriba 0.',
  stationLineErrorMsg: 'La estación debe ser un valor numérico no mayor que ${val}.',
  distanceErrorMsg: 'La distancia debe ser un valor numérico no mayor que ${val}',
  outOfDiagramMessage:
    'Este punto de medición queda fuera de los límites del diagrama. Ajuste los valores de Distancia o Estación.',
}

/**
 * "Descartar" is used both in dropRowsMessage and on the dropRows button, so the warning visibly
 * belongs to that button; reword them together. The colon closing openRowsMessage leads into the
 * list of rows. The warning distinguishes new points, which are removed, from recorded ones, which
 * keep their former distances. ${val} is an inclusive limit: "no mayor que" admits the limit
 * itself.
 */
export const nlsXYMeasurementMarkerGrid = {
  markerId: 'ID',
  description: 'Descripción',
  x: 'X',
  y: 'Y',
  markerIdMessage: 'Escriba el texto breve que se mostrará junto al punto en el diagrama.',
  descriptionMessage: 'Describa el indicio situado en el punto.',
  xDistanceMessage: 'Escriba la distancia en la dirección "X" desde la forma hasta el punto.',
  yDistanceMessage: 'Escriba la distancia en la dirección "Y" desde la forma hasta el punto.',
  distanceErrorMsg: 'La distancia debe ser una medida numérica no mayor que ${val}.',
  outOfDiagramMessage:
    'Este punto de medición queda fuera de los límites del diagrama. Ajuste los valores de X o Y.',
  openRowsTitle: 'Puntos de medición sin registrar',
  openRowsMessage: 'Lo escrito en estas filas no define un punto de medición:',
  dropRowsMessage:
    'Si descarta estas filas, los puntos nuevos se eliminan y los ya registrados conservan las distancias anteriores.',
  correctRows: 'Corregir',
  dropRows: 'Descartar estas filas',
}

/**
 * West is "O" for oeste, so labelW does not show its own key letter, and "Izquierda (O)" follows
 * it. Code must test the key or a stored direction, never the displayed letter: a comparison with
 * "W" would fail in Spanish. The other three letters are the same in both languages.
 */
export const nls_StationLine = {
  labelN: 'N',
  labelS: 'S',
  labelE: 'E',
  labelW: 'O',
  directionOptionRight: 'Derecha (E)',
  directionOptionLeft: 'Izquierda (O)',
  directionOptionUp: 'Arriba (N)',
  directionOptionDown: 'Abajo (S)',
}

/**
 * The feet list mixes "pies" with the English "ft" and "feet", so both languages are recognized
 * there, whereas meters and centimeters pair the symbol with the Spanish word. Because "pies" sits
 * third, "ft" has index 3 here but index 2 in the English list; picking a unit by position gives
 * different results per language. The first two entries, the straight and curly marks, do agree.
 * "centímetros" carries an accent, so a plain comparison does not match "centimetros".
 */
export const nlsMeasurement = {
  feet: ["'", '’', 'pies', 'ft', 'feet'],
  inches: ['"', '”', 'in', 'inch', 'pulgadas'],
  meters: ['m', 'metros'],
  centimeters: ['cm', 'centímetros'],
  feetAndInchesLabel: 'Pies y pulgadas',
  feetAndTenthsLabel: 'Pies y décimas',
  metersLabel: 'Metros',
}

/**
 * ladder reads "Escalera", the same word that nls_Shapes uses for stairs. The label alone
 * therefore does not identify an entry across tables; the key does.
 */
export const nlsCrosswalkStripeTypeSelector = {
  tooltip: 'Seleccionar el tipo de paso de peatones',
  horizontal: 'Estándar',
  vertical: 'Continental',
  dashed: 'Discontinuo',
  zebra: 'Cebra',
  ladder: 'Escalera',
}

/**
 * "Ninguna", "Ancha" and "Pintada" are feminine, agreeing with an unstated feminine noun, while
 * the remaining two labels are nouns of their own. A new adjective in this list should take the
 * same gender.
 */
export const nlsLaneDividerSelector = {
  noDivider: 'Ninguna',
  raisedDepressed: 'Ancha',
  painted: 'Pintada',
  twoWayLeftTurnLane: 'Carril de giro a la izquierda de 2 sentidos',
  grass: 'Césped',
}

/**
 * bare is rendered as "Sin marco", without a frame, which says what is missing from the box
 * instead of translating the word.
 */
export const nlsCalloutBoxTypeSelector = {
  tooltip: 'Seleccionar el tipo de cuadro de la llamada',
  box: 'Cuadro',
  underline: 'Subrayado',
  bare: 'Sin marco',
}

/**
 * Spanish names the layout directly: "en batería" for stalls side by side, "en línea" for stalls
 * end to end. Thus standard maps to "En batería", and "estándar" appears with parallel1 instead.
 */
export const nlsParkingStallStyleSelector = {
  standard: 'En batería',
  parallel1: 'En línea estándar',
  parallel2: 'En línea compacto',
}

/**
 * "Izquierda" and "Derecha" also occur in the direction options of nls_StationLine, but with a
 * compass letter there, so the texts are not interchangeable.
 */
export const nlsTextHorizontalAlignSelector = {
  tooltip: 'Seleccionar la alineación horizontal',
  left: 'Izquierda',
  center: 'Centro',
  right: 'Derecha',
}

/**
 * "Arriba" and "Abajo" mean the position within the text area here, not the station directions,
 * which add (N) and (S).
 */
export const nlsTextVerticalAlignSelector = {
  tooltip: 'Seleccionar la alineación vertical',
  top: 'Arriba',
  middle: 'Medio',
  bottom: 'Abajo',
}

export const nlsViewSelector = {
  diagramLabel: 'Diagrama',
  allViewsLabel: 'Todas las vistas',
  viewLabel: 'Vista',
}

export const nlsEvidenceTree = {
  listId: 'Lista',
  itemId: 'Id',
  code: 'Código',
  name: 'Nombre',
  desc: 'Descripción',
}

/**
 * The tooltips keep "Shift" as the key name, while the triangulation hints say "Mayús"; a search
 * for the shortcut texts has to cover both. The letter O is part of the key combination and is not
 * translated.
 */
export const nlsChangeAspect = {
  next: 'Aspecto siguiente',
  previous: 'Aspecto anterior',
  nextTooltip: 'Haga clic para pasar al aspecto siguiente (ALT+O)',
  previousTooltip: 'Haga clic para pasar al aspecto anterior (ALT+Shift+O)',
}

/**
 * These labels use infinitives and the tooltips the formal "Haga clic", the form of address found
 * in the other click tooltips of this module.
 */
export const nlsFlipButton = {
  vertical: 'Voltear verticalmente',
  verticalTooltip: 'Haga clic para voltear verticalmente las formas seleccionadas',
  horizontal: 'Voltear horizontalmente',
  horizontalTooltip: 'Haga clic para voltear horizontalmente las formas seleccionadas',
  over: 'Cambiar orientación',
  overTooltip: 'Haga clic para cambiar la orientación',
}

export const nlsDirectionOfTravelSelector = {
  label: 'Cambiar el sentido de circulación',
  tooltip: 'Haga clic para cambiar el sentido de circulación.',
}

/**
 * "Cajón" is the pocket in the wall that the door slides into, so the tooltip says that the pocket
 * changes sides, not the door opening.
 */
export const nlsPocketDoorFlipSelector = {
  label: 'Voltear',
  tooltip: 'Pasar el cajón al otro lado de la abertura',
}

export const nlsTextPositionSelector = {
  label: 'Cambiar posición',
  tooltip: 'Haga clic para cambiar el texto de sitio',
}

export const nlsDegreeSpinner = {
  promptMessage: 'Escriba un valor en grados',
  errorMessage: 'Escriba un valor en grados',
}

/**
 * The prompt names feet and meters, though nlsMeasurement also lists spellings for inches and
 * centimeters; a change to the advertised units belongs in nlsMeasurementTextBox too.
 */
export const nlsMeasurementSpinner = {
  promptMessage: 'Escriba un valor en pies o metros',
  errorMessage: 'Escriba un valor en pies o metros',
}

export const nlsMeasurementTextBox = {
  promptMessage: 'Escriba un valor en pies o metros',
  errorMessage: 'Escriba un valor en pies o metros',
  rangeMessage: 'El valor debe estar entre @min y @max',
}

/**
 * The separators are swapped against English on purpose of meaning: Spanish writes decimals with a
 * comma, so the doubtful input is 3.456, which may be 3456 with grouping or 3,456 as a decimal.
 * The message therefore speaks of a point and offers 3,456 or 3456. Copying the English examples
 * would recommend exactly the ambiguous spelling. The check that selects this message has to use
 * the same locale's separators.
 */
export const nlsNumberSpinner = {
  rangeMessage: 'El valor debe estar entre @min y @max',
  outsideMessage: 'Con este valor la forma saldría del diagrama',
  refusedMessage: 'La forma no admite este valor',
  unsureMessage: 'Un punto antes de tres cifras puede significar dos cosas. Escriba 3,456 o 3456.',
}

/**
 * "Subrayado" is also the callout box label for underline; here it names a text style.
 */
export const nlsTextStyle = {
  bold: 'Negrita',
  italic: 'Cursiva',
  underline: 'Subrayado',
}

export const nlsActionButton = {
  tooltip: 'Haga clic para editar las propiedades de la forma.',
}

export const nlsAlignToGridButton = {
  alignRulersAndGrid: 'Alinear reglas y cuadrícula',
}

export const nlsLaneDeleteButton = {
  removeLane: 'Quitar',
}

/**
 * "Trama" denotes the repeating pattern of the stroke; the stripe selector below uses the same
 * word, so keep the two in step.
 */
export const nlsLinePatternSelector = {
  tooltip: 'Seleccionar la trama de la línea',
}

export const nlsStripePatternSelector = {
  tooltip: 'Seleccionar la trama de la marca vial',
}

export const nlsTerminatorStyleSelector = {
  tooltip: 'Seleccionar el estilo de flecha',
}

/**
 * The Spanish alphabet has Ñ after N, but this table leaves it out: 14 is "N" and 15 is "O", as in
 * English. Inserting Ñ would shift the later letters, and the same number would then show a
 * different letter in each language. Numbers outside 1 to 26 have no entry and give undefined.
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
 * "Posición" refers to where the arrow is placed, in contrast to "estilo" in
 * nlsTerminatorStyleSelector; mixing them up would leave two selectors with the same tooltip.
 */
export const nlsTerminatorTypeSelector = {
  tooltip: 'Seleccionar la posición de la flecha',
}
