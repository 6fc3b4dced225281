// biome-ignore-all lint/suspicious/noTemplateCurlyInString: placeholders of format()

export const nls_Shapes = {
  line: 'Linea',
  arc: 'Arco',
  callout: 'Fumetto',
  dimensionLine: 'Linea di quota',
  measuringTape: 'Metro a nastro',
  polyArc: 'Linee collegate',
  closedPolyArc: 'Forma chiusa',
  rect: 'Rettangolo',
  square: 'Quadrato',
  circle: 'Cerchio',
  ellipse: 'Ellisse',
  textBox: 'Casella di testo',
  text: 'Testo',
  crosswalk: 'Strisce pedonali',
  street: 'Strada',
  streetStraight: 'Dritta',
  streetCurved: 'Curva',
  streetClosed: 'Chiusa',
  streetRoundabout: 'Rotatoria',
  stripe: 'Striscia',
  parkingStalls: 'Stalli di sosta',
  stairs: 'Scala',
  counterTop: 'Piano di lavoro',
  structure: 'Struttura',
  view: 'Vista',
  lineDesc: 'Disegna una linea',
  arcDesc: 'Disegna un arco',
  calloutDesc: 'Disegna un fumetto (ALT/Opzione+C)',
  dimensionLineDesc: 'Disegna una linea di quota (ALT/Opzione+D)',
  measuringTapeDesc: 'Disegna un metro a nastro',
  polyArcDesc: 'Disegna linee collegate',
  closedPolyArcDesc: 'Disegna una forma chiusa',
  rectDesc: 'Disegna un rettangolo',
  squareDesc: 'Disegna un quadrato',
  circleDesc: 'Disegna un cerchio',
  ellipseDesc: "Disegna un'ellisse",
  textBoxDesc: 'Disegna una casella di testo (ALT/Opzione+T)',
  crosswalkDesc: 'Disegna un attraversamento pedonale',
  streetDesc: 'Disegna una strada',
  stripeDesc: 'Disegna una striscia (ALT/Opzione+F)',
  parkingStallsDesc: 'Disegna stalli di sosta',
  stairsDesc: 'Disegna una scala',
  counterTopDesc: 'Disegna un piano di lavoro',
  structureDesc: 'Disegna una struttura',
  structureMeasuredDesc: 'Disegna una struttura e inserisci le misure',
  viewDesc: 'Disegna una vista',
}

/**
 * Every bundle here must have the keys of the English one. A missing key fails to compile, because
 * index.ts assigns this module to `Texts`. An extra or misplaced key compiles and is caught only
 * by translations.test.ts, which compares the key lists in order. `transparent`, `moreColors` and
 * `close` sit among the colours, so a loop over the keys meets them too.
 */
export const nlsColorPalette = {
  white: 'Bianco',
  black: 'Nero',
  whiteSmoke: 'Bianco fumo',
  lightGray: 'Grigio chiaro',
  silver: 'Argento',
  gray: 'Grigio',
  slateGray: 'Grigio ardesia',
  red: 'Rosso',
  darkRed: 'Rosso scuro',
  fireBrick: 'Rosso mattone',
  salmon: 'Salmone',
  blue: 'Blu',
  dodgerBlue: 'Blu acceso',
  lightSteelBlue: 'Blu acciaio chiaro',
  lightBlue: 'Azzurro',
  midnightBlue: 'Blu notte',
  brown: 'Marrone',
  saddleBrown: 'Marrone cuoio',
  tan: 'Nocciola',
  wheat: 'Grano',
  green: 'Verde',
  darkGreen: 'Verde scuro',
  oliveDrab: 'Verde oliva',
  darkSeaGreen: 'Verde mare scuro',
  yellow: 'Giallo',
  lemonChiffon: 'Giallo limone chiaro',
  khaki: 'Cachi',
  gold: 'Oro',
  orange: 'Arancione',
  coral: 'Corallo',
  purple: 'Viola',
  darkSlateBlue: 'Blu ardesia scuro',
  pink: 'Rosa',
  paleVioletRed: 'Rosso violaceo chiaro',
  transparent: 'Trasparente',
  moreColors: 'Altri colori',
  close: 'Chiudi',
}

/**
 * `{rowLimit}` and `{colLimit}` are names that format() looks up, so they stay untranslated: with
 * rowLimit 500 the text ends in "solo le prime 500." A misspelled name raises no error, and the
 * reader sees the braces instead of a number. overwriteDataMsg quotes "Annulla", the text of
 * `cancel`, so the two change together.
 */
export const nls_XYMeasurement = {
  labelXPlus: 'X+',
  labelXMinus: 'X-',
  labelYPlus: 'Y+',
  labelYMinus: 'Y-',
  importMeasurements: 'Importa misurazioni da file CSV',
  unableToImportTitle: 'Impossibile importare le misurazioni dal file',
  unableToImportMsg: 'Il file non contiene dati CSV validi.',
  noDataMsg: 'Questo file non contiene dati.',
  dataColumnErr: 'Il file deve contenere almeno tre colonne di dati.',
  rowTruncationMsg: 'Il file contiene troppe righe. Verranno importate solo le prime {rowLimit}.',
  colTruncationMsg: "Questo file ha troppe colonne per l'anteprima. Sono mostrate solo le prime {colLimit}.",
  nonNumericRowMsg: 'Le righe con valori X o Y non numerici non possono essere importate.',
  selectADifferentFile: 'Seleziona un altro file',
  hasHeaderRow: 'Questo file ha una riga di intestazione',
  xyUnitOfMeasure: 'Unità di misura X-Y',
  resetColumnMappings: "Ripristina l'assegnazione delle colonne",
  importLabel: 'Importa',
  cancel: 'Annulla',
  row: 'Riga',
  column: 'Colonna',
  colId: 'ID',
  colX: 'X',
  colY: 'Y',
  colDescription: 'Descrizione',
  overwriteData: 'Sovrascrivere i punti di misurazione esistenti?',
  overwriteDataMsg:
    'Questa operazione sostituirà i punti di misurazione di questa forma. Fare clic su "OK" per continuare o su "Annulla" per interrompere.',
}

/**
 * The `${...}` here are placeholders for format(), not template expressions. They need plain
 * quotes, since in backticks they would be evaluated when the module loads, where no `refPt`
 * exists. directionHint quotes the texts of `shaded` and `unshaded`, so all three must agree.
 * distanceErrorTxt is about two circles that don't meet: with reference points 10 apart, distances
 * 3 and 4 are too short together, while 2 and 15 put one circle inside the other. Both distance
 * hints have a second paragraph, for which translations.test.ts exempts them from the line break
 * check.
 */
export const nlsTriangulationNetworkMeasurementsGrid = {
  id: 'ID',
  description: 'Descrizione',
  pt1: 'Pt 1',
  pt2: 'Pt 2',
  distance1: 'Distanza 1',
  distance2: 'Distanza 2',
  direction: 'Direzione',
  shaded: 'Ombreggiato',
  unshaded: 'Non ombreggiato',
  visibleIdHint:
    'Inserire un numero ID o una breve descrizione per questo punto di misurazione.\n\nPremere Tab per avanzare nella griglia.',
  descriptionHint:
    'Descrivere il reperto che si trova in questo punto di misurazione.\n\nPremere Tab per avanzare nella griglia. Premere Maiusc + Tab per tornare indietro.',
  pt1Hint:
    'Ogni punto di riferimento del diagramma è indicato da una lettera. Selezionare la lettera del primo punto di riferimento da cui è stata presa la misura.',
  pt2Hint:
    'Ogni punto di riferimento del diagramma è indicato da una lettera. Selezionare la lettera del secondo punto di riferimento da cui è stata presa la misura.',
  distance1Hint:
    "Inserire la distanza dal punto di riferimento ${refPt} al reperto.\n\nLa distanza può essere inserita con il simbolo della sua unità (ft, in, m). Una distanza senza unità si intende nell'unità corrente. Per piedi e pollici, separare i due valori con uno spazio.",
  distance2Hint:
    "Inserire la distanza dal punto di riferimento ${refPt} al reperto.\n\nLa distanza può essere inserita con il simbolo della sua unità (ft, in, m). Una distanza senza unità si intende nell'unità corrente. Per piedi e pollici, separare i due valori con uno spazio.",
  directionHint:
    'Selezionare Ombreggiato o Non ombreggiato per indicare la posizione dell’elemento di prova rispetto ai punti di riferimento ${refPt1} e ${refPt2}.',
  notEnoughRefPts: 'Punti di riferimento insufficienti',
  notEnoughRefPtsTxt:
    'Il metodo della triangolazione richiede almeno due punti di riferimento.\n\nChiudere questa finestra, collocare un altro punto di riferimento nel disegno e riaprire il riquadro delle proprietà.',
  distanceErrorTxt:
    'Una o entrambe le distanze del punto di misurazione ${visibleId} sono errate.\n\nNon esistono intersezioni tra i cerchi con centro nei punti di riferimento ${pt1} e ${pt2} e raggi ${distance1} e ${distance2}.',
  outsideCanvasErrorTxt:
    "Il punto di misurazione ${visibleId} è fuori dai limiti dell'area di disegno.\n\nProvare con distanze minori per i punti di riferimento ${pt1} e ${pt2}.",
  rowPtError: '"Pt 1" and "Pt 2" cannot be the same.',
  distanceError: 'La distanza deve essere un numero valido non negativo.',
}

/**
 * stationLineIncrement holds markup, unlike its neighbours, so it reads properly only where it is
 * shown as HTML. Its tags must equal the English ones to the character, style included, because
 * the test compares them whole. `${val}` loses its dollar sign along with the braces: with val
 * 250, stationLineErrorMsg ends in "non superiore a 250." outOfDiagramMessage names the fields by
 * the texts of `distance` and `station`.
 */
export const nlsStationLineMarkerGrid = {
  markerId: 'ID',
  description: 'Descrizione',
  station: 'Progressiva',
  direction: 'Direzione',
  distance: 'Distanza',
  markerIdMessage: 'Inserire il breve testo da mostrare accanto al punto nel diagramma.',
  descriptionMessage: 'Descrivere il reperto che si trova nel punto.',
  stationMessage:
    "Inserire la progressiva come N+M, dove N è il numero del tratto e M la distanza all'interno del tratto.",
  stationMessage2: 'Inserire la distanza dal punto zero lungo la linea delle progressive.',
  stationNoIncrementMessage: 'Inserire la distanza dal punto zero lungo la linea delle progressive.',
  directionMessage:
    "Selezionare Sinistra o Destra per indicare la direzione del punto rispetto all'origine della linea delle progressive.",
  directionMessage2:
    "Selezionare Su o Giù per indicare la direzione del punto rispetto all'origine della linea delle progressive.",
  distanceMessage: 'Inserire la distanza dalla linea delle progressive al punto.',
  stationLineIncrement:
    '<div style="margin-bottom: 7px;">Se la linea delle progressive è divisa in tratti, inserire la lunghezza del tratto (in ${unitTxt}).</div>Se tutte le misure sono state prese dal punto zero, inserire 0.',
  stationLineErrorMsg: 'La progressiva deve essere un valore numerico non superiore a ${val}.',
  distanceErrorMsg: 'La distanza deve essere un valore numerico non superiore a ${val}',
  outOfDiagramMessage:
    'Questo punto di misurazione è fuori dai limiti del diagramma. Correggere i valori di Distanza e/o Progressiva.',
}

/**
 * openRowsMessage ends in a colon because the rows in question are meant to follow it, and the
 * test checks that the English text and this one agree on that ending. A final full stop isn't
 * compared, so it may differ between languages. dropRowsMessage describes two outcomes, one for
 * new points and one for points already recorded, and both must survive a rewording.
 */
export const nlsXYMeasurementMarkerGrid = {
  markerId: 'ID',
  description: 'Descrizione',
  x: 'X',
  y: 'Y',
  markerIdMessage: 'Inserire il breve testo da mostrare accanto al punto nel diagramma.',
  descriptionMessage: 'Descrivere il reperto che si trova nel punto.',
  xDistanceMessage: 'Inserire la distanza in direzione "X" dalla forma al punto.',
  yDistanceMessage: 'Inserire la distanza in direzione "Y" dalla forma al punto.',
  distanceErrorMsg: 'La distanza deve essere una misura numerica non superiore a ${val}.',
  outOfDiagramMessage:
    'Questo punto di misurazione è fuori dai limiti del diagramma. Correggere i valori di X e/o Y.',
  openRowsTitle: 'Punti di misurazione non registrati',
  openRowsMessage: 'Quanto inserito in queste righe non definisce un punto di misurazione:',
  dropRowsMessage:
    'Se si scartano queste righe, i punti nuovi vengono eliminati e quelli già registrati mantengono le distanze precedenti.',
  correctRows: 'Correggi',
  dropRows: 'Scarta queste righe',
}

/**
 * West is "O" in Italian, so labelW and the letter in directionOptionLeft are both "O" and must
 * stay the same. The bracketed letters aren't mistaken for shortcuts by the test, which accepts
 * only brackets that begin with ctrl or alt.
 */
export const nls_StationLine = {
  labelN: 'N',
  labelS: 'S',
  labelE: 'E',
  labelW: 'O',
  directionOptionRight: 'Destra (E)',
  directionOptionLeft: 'Sinistra (O)',
  directionOptionUp: 'Su (N)',
  directionOptionDown: 'Giù (S)',
}

/**
 * The first four entries are lists of spellings, not single texts. `Bundle` types them as string
 * arrays of free length, so a locale may list more or fewer words than English. No test compares
 * them, as allTexts() drops arrays, and findText() returns undefined for them. No spelling occurs
 * under two units; keep it so, or a word would no longer tell which unit is meant. Straight and
 * curly marks are separate entries because they are different characters.
 */
export const nlsMeasurement = {
  feet: ["'", '’', 'ft', 'feet', 'piedi'],
  inches: ['"', '”', 'in', 'inch', 'inches', 'pollici'],
  meters: ['m', 'meteri'],
  centimeters: ['cm', 'centimeters', 'centimetri'],
  feetAndInchesLabel: 'Piedi e pollici',
  feetAndTenthsLabel: 'Piedi e decimi',
  metersLabel: 'Metri',
}

/**
 * The texts don't translate the keys: `horizontal` reads "Normale" and `vertical` reads
 * "Continentale". Code must go by the key, since the wording differs in each language.
 */
export const nlsCrosswalkStripeTypeSelector = {
  tooltip: 'Seleziona il tipo di strisce pedonali',
  horizontal: 'Normale',
  vertical: 'Continentale',
  dashed: 'Tratteggiato',
  zebra: 'Zebra',
  ladder: 'A scala',
}

/**
 * The "2" in twoWayLeftTurnLane has to remain a digit. The digits check exempts this key for
 * Chinese and Arabic but not for Italian, so "a due sensi" would fail it.
 */
export const nlsLaneDividerSelector = {
  noDivider: 'Nessuno',
  raisedDepressed: 'Largo',
  painted: 'Verniciato',
  twoWayLeftTurnLane: 'Corsia di svolta a sinistra a 2 sensi',
  grass: 'Erba',
}

export const nlsCalloutBoxTypeSelector = {
  tooltip: 'Seleziona il tipo di riquadro del fumetto',
  box: 'Riquadro',
  underline: 'Sottolineato',
  bare: 'Senza bordo',
}

/**
 * The numbers in `parallel1` and `parallel2` tell two variants of one layout apart, normal and
 * compact. They are part of the keys only and don't belong in the texts.
 */
export const nlsParkingStallStyleSelector = {
  standard: 'A pettine',
  parallel1: 'In linea normale',
  parallel2: 'In linea compatto',
}

export const nlsTextHorizontalAlignSelector = {
  tooltip: "Seleziona l'allineamento orizzontale",
  left: 'A sinistra',
  center: 'Al centro',
  right: 'A destra',
}

export const nlsTextVerticalAlignSelector = {
  tooltip: "Seleziona l'allineamento verticale",
  top: 'In alto',
  middle: 'In mezzo',
  bottom: 'In basso',
}

export const nlsViewSelector = {
  diagramLabel: 'Diagramma',
  allViewsLabel: 'Tutte le viste',
  viewLabel: 'Vista',
}

/**
 * A text that equals the English one counts towards the number given for it-it in
 * translations.test.ts. Translating such a text, or adding another that stays the same, means
 * adjusting that number.
 */
export const nlsEvidenceTree = {
  listId: 'Elenco',
  itemId: 'ID',
  code: 'Codice',
  name: 'Nome',
  desc: 'Descrizione',
}

/**
 * The shortcut must close the text, in brackets, for the test to find it. "(ALT+O)" is reduced to
 * "alto" and "(ALT+Shift+O)" to "altshifto", and the result must equal that of the English text. A
 * full stop after the bracket would hide the shortcut from the check.
 */
export const nlsChangeAspect = {
  next: 'Aspetto successivo',
  previous: 'Aspetto precedente',
  nextTooltip: "Fare clic per passare all'aspetto successivo (ALT+O)",
  previousTooltip: "Fare clic per passare all'aspetto precedente (ALT+Shift+O)",
}

export const nlsFlipButton = {
  vertical: 'Capovolgi in verticale',
  verticalTooltip: 'Fare clic per capovolgere in verticale le forme selezionate',
  horizontal: 'Capovolgi in orizzontale',
  horizontalTooltip: 'Fare clic per capovolgere in orizzontale le forme selezionate',
  over: 'Cambia orientamento',
  overTooltip: "Fare clic per cambiare l'orientamento",
}

export const nlsDirectionOfTravelSelector = {
  label: 'Cambia il senso di marcia',
  tooltip: 'Fare clic per cambiare il senso di marcia.',
}

export const nlsPocketDoorFlipSelector = {
  label: 'Capovolgi',
  tooltip: "Sposta il controtelaio sull'altro lato dell'apertura",
}

export const nlsTextPositionSelector = {
  label: 'Cambia posizione',
  tooltip: 'Fare clic per riposizionare il testo',
}

/**
 * Prompt and error share one wording but are separate keys, so a change to one doesn't reach the
 * other. The same holds for the two bundles below.
 */
export const nlsDegreeSpinner = {
  promptMessage: 'Inserire un valore in gradi',
  errorMessage: 'Inserire un valore in gradi',
}

export const nlsMeasurementSpinner = {
  promptMessage: 'Inserire un valore in piedi o metri',
  errorMessage: 'Inserire un valore in piedi o metri',
}

export const nlsMeasurementTextBox = {
  promptMessage: 'Inserire un valore in piedi o metri',
  errorMessage: 'Inserire un valore in piedi o metri',
  rangeMessage: 'Il valore deve essere compreso tra @min e @max',
}

/**
 * The numbers in unsureMessage follow numberSigns for it-it, where the comma is the decimal sign
 * and the point groups digits. An input of "3.456" could thus mean 3,456 or 3456, and the text
 * shows an unambiguous spelling of each. Copying the punctuation from English would turn the
 * advice round.
 */
export const nlsNumberSpinner = {
  rangeMessage: 'Il valore deve essere compreso tra @min e @max',
  outsideMessage: 'Con questo valore la forma uscirebbe dal diagramma',
  refusedMessage: 'La forma non può assumere questo valore',
  unsureMessage: 'Un punto prima di tre cifre può significare due cose. Scrivere 3,456 o 3456.',
}

export const nlsTextStyle = {
  bold: 'Grassetto',
  italic: 'Corsivo',
  underline: 'Sottolineato',
}

export const nlsActionButton = {
  tooltip: 'Fare clic per modificare le proprietà della forma.',
}

export const nlsAlignToGridButton = {
  alignRulersAndGrid: 'Allinea righelli e griglia',
}

export const nlsLaneDeleteButton = {
  removeLane: 'Rimuovi',
}

export const nlsLinePatternSelector = {
  tooltip: 'Seleziona il motivo della linea',
}

export const nlsStripePatternSelector = {
  tooltip: 'Seleziona il motivo della striscia',
}

export const nlsTerminatorStyleSelector = {
  tooltip: 'Seleziona lo stile della freccia',
}

/**
 * pointLabel() takes the number of keys as the size of the alphabet and reads key (index % size) +
 * 1, so the keys must run from 1 without a gap. Index 27 gives 27 % 26 + 1 = 2, "B", preceded by
 * the label of index 0, "A": "AB". All 26 letters are needed, including those rare in Italian,
 * since another size would shift every label after the first round.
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
 * This selector is about where the arrow sits, whereas nlsTerminatorStyleSelector is about how it
 * looks. The texts have to keep that difference, because the keys barely show it.
 */
export const nlsTerminatorTypeSelector = {
  tooltip: 'Seleziona la posizione della freccia',
}
