// biome-ignore-all lint/suspicious/noTemplateCurlyInString: placeholders of format()

export const nls_Shapes = {
  line: '直線',
  arc: '弧線',
  callout: '圖說',
  dimensionLine: '尺寸線',
  measuringTape: '捲尺',
  polyArc: '連續線',
  closedPolyArc: '封閉圖形',
  rect: '矩形',
  square: '正方形',
  circle: '圓形',
  ellipse: '橢圓形',
  textBox: '文字方塊',
  text: '文字',
  crosswalk: '行人穿越道',
  street: '道路',
  streetStraight: '直線',
  streetCurved: '彎道',
  streetClosed: '封閉',
  streetRoundabout: '圓環',
  stripe: '標線',
  parkingStalls: '停車格',
  stairs: '樓梯',
  counterTop: '檯面',
  structure: '建築物',
  view: '檢視',
  lineDesc: '繪製直線',
  arcDesc: '繪製弧線',
  calloutDesc: '繪製圖說（ALT/選項 C）',
  dimensionLineDesc: '繪製尺寸線（ALT/選項 D）',
  measuringTapeDesc: '繪製捲尺',
  polyArcDesc: '繪製連續線',
  closedPolyArcDesc: '繪製封閉圖形',
  rectDesc: '繪製矩形',
  squareDesc: '繪製正方形',
  circleDesc: '繪製圓形',
  ellipseDesc: '繪製橢圓形',
  textBoxDesc: '繪製文字方塊（ALT/Option T）',
  crosswalkDesc: '繪製行人穿越道',
  streetDesc: '繪製道路',
  stripeDesc: '繪製標線（ALT/選項 F）',
  parkingStallsDesc: '繪製停車格',
  stairsDesc: '繪製樓梯',
  counterTopDesc: '繪製檯面',
  structureDesc: '繪製建築物',
  structureMeasuredDesc: '繪製建築物並輸入尺寸',
  viewDesc: '繪製檢視圖形',
}

/**
 * The keys are the fixed part that code looks up, also at run time: findText() with "darkRed"
 * gives "深紅色" here. They keep the English spelling and order.
 */
export const nlsColorPalette = {
  white: '白色',
  black: '黑色',
  whiteSmoke: '煙白色',
  lightGray: '淺灰色',
  silver: '銀色',
  gray: '灰色',
  slateGray: '石板灰',
  red: '紅色',
  darkRed: '深紅色',
  fireBrick: '磚紅色',
  salmon: '鮭紅色',
  blue: '藍色',
  dodgerBlue: '亮藍色',
  lightSteelBlue: '淺鋼藍',
  lightBlue: '淺藍色',
  midnightBlue: '午夜藍',
  brown: '棕色',
  saddleBrown: '鞍褐色',
  tan: '黃褐色',
  wheat: '小麥色',
  green: '綠色',
  darkGreen: '深綠色',
  oliveDrab: '橄欖綠',
  darkSeaGreen: '深海綠',
  yellow: '黃色',
  lemonChiffon: '檸檬綢色',
  khaki: '卡其色',
  gold: '金色',
  orange: '橙色',
  coral: '珊瑚色',
  purple: '紫色',
  darkSlateBlue: '深石板藍',
  pink: '粉紅色',
  paleVioletRed: '淡紫紅色',
  transparent: '透明',
  moreColors: '更多色彩',
  close: '關閉',
}

/**
 * In Taiwanese usage 列 is a row and 欄 a column, as `row` and `column` say, while mainland usage
 * takes 列 for a column. rowTruncationMsg and colTruncationMsg depend on that distinction.
 * overwriteDataMsg quotes 「取消」, the text of `cancel`.
 */
export const nls_XYMeasurement = {
  labelXPlus: 'X+',
  labelXMinus: 'X-',
  labelYPlus: 'Y+',
  labelYMinus: 'Y-',
  importMeasurements: '從 CSV 檔案匯入測量值',
  unableToImportTitle: '無法從檔案匯入測量值',
  unableToImportMsg: '檔案不含有效的 CSV 資料。',
  noDataMsg: '此檔案不含任何資料。',
  dataColumnErr: '檔案必須至少包含三欄資料。',
  rowTruncationMsg: '檔案的列數過多。只會匯入前 {rowLimit} 列。',
  colTruncationMsg: '此檔案的欄數過多，無法全部顯示。只顯示前 {colLimit} 欄。',
  nonNumericRowMsg: 'X 或 Y 值不是數字的列無法匯入。',
  selectADifferentFile: '選取其他檔案',
  hasHeaderRow: '此檔案有標題列',
  xyUnitOfMeasure: 'X-Y 測量單位',
  resetColumnMappings: '重設欄位對應',
  importLabel: '匯入',
  cancel: '取消',
  row: '列',
  column: '欄',
  colId: '編號',
  colX: 'X',
  colY: 'Y',
  colDescription: '說明',
  overwriteData: '要覆寫現有的測量點嗎？',
  overwriteDataMsg: '此操作會取代這個圖形現有的測量點。按「確定」繼續，或按「取消」中止。',
}

/**
 * The two distance hints are a single paragraph, unlike the Italian ones. The line break check has
 * no exception for zh-tw, so adding a paragraph here would fail it. directionHint repeats the
 * texts of `shaded` and `unshaded` word for word, so a new term must be put in at all three
 * places.
 */
export const nlsTriangulationNetworkMeasurementsGrid = {
  id: '編號',
  description: '說明',
  pt1: '點 1',
  pt2: '點 2',
  distance1: '距離 1',
  distance2: '距離 2',
  direction: '方向',
  shaded: '有陰影',
  unshaded: '無陰影',
  visibleIdHint: '請輸入此測量點的 ID 或簡短說明。\n\n按 Tab 在表格中前進。',
  descriptionHint: '請說明位於此測量點的證物。\n\n按 Tab 在表格中前進。按 Shift + Tab 後退。',
  pt1Hint: '圖表中的每個參考點都有一個字母標示。請選取測量時所用第一個參考點的字母。',
  pt2Hint: '圖表中的每個參考點都有一個字母標示。請選取測量時所用第二個參考點的字母。',
  distance1Hint: '請輸入從參考點 ${refPt} 到證物的距離。',
  distance2Hint: '請輸入從參考點 ${refPt} 到證物的距離。',
  directionHint: '請選取有陰影或無陰影，以指出證物相對於參考點 ${refPt1} 和 ${refPt2} 的位置。',
  notEnoughRefPts: '參考點不足',
  notEnoughRefPtsTxt:
    '三角測量法至少需要兩個參考點。\n\n請關閉此對話方塊，在圖上放置另一個參考點，然後再次開啟屬性窗格。',
  distanceErrorTxt:
    '測量點 ${visibleId} 的一個或兩個距離值不正確。\n\n以參考點 ${pt1} 和 ${pt2} 為圓心、半徑為 ${distance1} 和 ${distance2} 的兩個圓沒有交點。',
  outsideCanvasErrorTxt:
    '測量點 ${visibleId} 不在畫布範圍內。\n\n請為參考點 ${pt1} 和 ${pt2} 輸入較小的距離值。',
  rowPtError: '"點 1" and "點 2" cannot be the same.',
  distanceError: '距離值必須是有效的非負數。',
}

/**
 * The digits check reads the markup of stationLineIncrement too: it finds "7" in the style and
 * then the "0" to enter, and expects the same from English in the same order. Writing the zero as
 * 零 there would fail. outOfDiagramMessage quotes the field names 「距離」 and 「基地」, which are the
 * texts of `distance` and `station`.
 */
export const nlsStationLineMarkerGrid = {
  markerId: '編號',
  description: '說明',
  station: '基地',
  direction: '方向',
  distance: '距離',
  markerIdMessage: '請輸入要顯示在圖表中該點旁的簡短說明文字。',
  descriptionMessage: '請說明位於該點的證物。',
  stationMessage: '請以 N+M 輸入測站距離，其中 N 是測站分段的編號，M 是分段內的距離。',
  stationMessage2: '請輸入從零點沿測站線量得的距離。',
  stationNoIncrementMessage: '請輸入從零點沿測站線量得的距離。',
  directionMessage: '請選取「左」或「右」，以指出測站相對於測站線原點的方向。',
  directionMessage2: '請選取「上」或「下」，以指出測站相對於測站線原點的方向。',
  distanceMessage: '請輸入從測站線到該點的距離。',
  stationLineIncrement:
    '<div style="margin-bottom: 7px;">如果測站線分成多段，請輸入每段的長度（單位：${unitTxt}）。</div>如果所有測量都從零點量起，請輸入 0。',
  stationLineErrorMsg: '測站值必須是不大於 ${val} 的數值。',
  distanceErrorMsg: '距離值必須是不大於 ${val} 的數值',
  outOfDiagramMessage: '此測量點超出圖表邊界。請調整「距離」和/或「基地」的值。',
}

/**
 * The full-width colon that ends openRowsMessage counts as equal to the English one, because the
 * test asks only whether a text ends in either form. `${val}` may touch Chinese characters or
 * stand between spaces, as the braces mark where the name ends.
 */
export const nlsXYMeasurementMarkerGrid = {
  markerId: '編號',
  description: '說明',
  x: 'X',
  y: 'Y',
  markerIdMessage: '請輸入要顯示在圖表中該點旁的簡短說明文字。',
  descriptionMessage: '請說明位於該點的證物。',
  xDistanceMessage: '請輸入從圖形到該點在“X”方向上的距離。',
  yDistanceMessage: '請輸入從圖形到該點在“Y”方向上的距離。',
  distanceErrorMsg: '距離值必須是不大於 ${val} 的測量值。',
  outOfDiagramMessage: '此測量點超出圖表邊界。請調整 X 和/或 Y 的值。',
  openRowsTitle: '未記錄的測量點',
  openRowsMessage: '這些列中輸入的內容無法構成測量點：',
  dropRowsMessage: '若捨棄這些列，新的點會被移除，已記錄的點則保留先前的距離。',
  correctRows: '更正',
  dropRows: '捨棄這些列',
}

/**
 * Each direction option repeats the compass character of its label, so 東 in labelE and in
 * directionOptionRight must change together.
 */
export const nls_StationLine = {
  labelN: '北',
  labelS: '南',
  labelE: '東',
  labelW: '西',
  directionOptionRight: '右 (東)',
  directionOptionLeft: '左 (西)',
  directionOptionUp: '上 (北)',
  directionOptionDown: '下 (南)',
}

/**
 * The lists keep the Latin abbreviations and English words beside the Chinese ones, so both
 * spellings belong to a unit. The three labels below them are ordinary texts, and unlike the lists
 * they are compared with English by the tests.
 */
export const nlsMeasurement = {
  feet: ["'", '’', 'ft', 'feet', '呎', '腳'],
  inches: ['"', '”', 'in', 'inch', 'inches', '英寸'],
  meters: ['m', 'meters', '米'],
  centimeters: ['cm', 'centimeters', '厘米'],
  feetAndInchesLabel: '英尺和英寸',
  feetAndTenthsLabel: '呎和十分之一',
  metersLabel: '米',
}

export const nlsCrosswalkStripeTypeSelector = {
  tooltip: '選取行人穿越道的標線類型',
  horizontal: '標準',
  vertical: '枕木紋',
  dashed: '虛線',
  zebra: '斑馬紋',
  ladder: '梯形',
}

/**
 * twoWayLeftTurnLane says "two-way" with 雙 instead of a digit, which is why the digits check has
 * an exception for this key in zh-tw. Renaming the key would mean changing that pattern as well.
 */
export const nlsLaneDividerSelector = {
  noDivider: '無',
  raisedDepressed: '寬型',
  painted: '標線型',
  twoWayLeftTurnLane: '雙向左轉車道',
  grass: '草地',
}

export const nlsCalloutBoxTypeSelector = {
  tooltip: '選取圖說方塊類型',
  box: '方塊',
  underline: '底線',
  bare: '無框',
}

export const nlsParkingStallStyleSelector = {
  standard: '垂直',
  parallel1: '標準平行',
  parallel2: '緊密平行',
}

export const nlsTextHorizontalAlignSelector = {
  tooltip: '選取水平對齊方式',
  left: '靠左',
  center: '置中',
  right: '靠右',
}

export const nlsTextVerticalAlignSelector = {
  tooltip: '選取垂直對齊方式',
  top: '靠上',
  middle: '置中',
  bottom: '靠下',
}

export const nlsViewSelector = {
  diagramLabel: '圖表',
  allViewsLabel: '所有檢視',
  viewLabel: '檢視',
}

export const nlsEvidenceTree = {
  listId: '清單',
  itemId: 'ID',
  code: '代碼',
  name: '名稱',
  desc: '說明',
}

/**
 * Half-width brackets are used here and full-width ones in nls_Shapes; the shortcut check accepts
 * both. The keys themselves must match English, while a plus sign or a space may join them.
 */
export const nlsChangeAspect = {
  next: '下一個視角',
  previous: '上一個視角',
  nextTooltip: '按一下以切換到下一個視角(ALT+O)',
  previousTooltip: '按一下以切換到上一個視角(ALT+Shift+O)',
}

export const nlsFlipButton = {
  vertical: '垂直翻轉',
  verticalTooltip: '按一下以垂直翻轉選取的圖形',
  horizontal: '水平翻轉',
  horizontalTooltip: '按一下以水平翻轉選取的圖形',
  over: '變更方向',
  overTooltip: '按一下以變更方向',
}

export const nlsDirectionOfTravelSelector = {
  label: '變更行車方向',
  tooltip: '按一下以變更行車方向。',
}

export const nlsPocketDoorFlipSelector = {
  label: '翻轉',
  tooltip: '將門袋翻到開口的另一側',
}

export const nlsTextPositionSelector = {
  label: '變更位置',
  tooltip: '按一下以變更文字位置',
}

export const nlsDegreeSpinner = {
  promptMessage: '請輸入角度值',
  errorMessage: '請輸入角度值',
}

export const nlsMeasurementSpinner = {
  promptMessage: '請輸入以呎或米為單位的值',
  errorMessage: '請輸入以呎或米為單位的值',
}

/**
 * The name after an @ ends at the first character that isn't a Latin letter, a digit or an
 * underscore, so a Chinese character would end it even without the space. With min 0 and max 5
 * this reads "值必須介於 0 和 5 之間".
 */
export const nlsMeasurementTextBox = {
  promptMessage: '請輸入以呎或米為單位的值',
  errorMessage: '請輸入以呎或米為單位的值',
  rangeMessage: '值必須介於 @min 和 @max 之間',
}

/**
 * The signs are the reverse of the Italian text, in line with numberSigns: here the comma groups
 * digits and the point is the decimal sign. "3,456" is the doubtful input, and 3.456 and 3456 are
 * its two clear spellings. The digits check sees "3", "456" and "3456" either way, so it can't
 * notice swapped signs.
 */
export const nlsNumberSpinner = {
  rangeMessage: '值必須介於 @min 和 @max 之間',
  outsideMessage: '使用此值時，圖形會超出圖表範圍',
  refusedMessage: '圖形無法採用此值',
  unsureMessage: '三位數字前的逗號可能有兩種意思。請輸入 3.456 或 3456。',
}

export const nlsTextStyle = {
  bold: '粗體',
  italic: '斜體',
  underline: '底線',
}

export const nlsActionButton = {
  tooltip: '按一下以編輯圖形屬性。',
}

export const nlsAlignToGridButton = {
  alignRulersAndGrid: '對齊尺規與格線',
}

export const nlsLaneDeleteButton = {
  removeLane: '移除',
}

export const nlsLinePatternSelector = {
  tooltip: '選取線型',
}

export const nlsStripePatternSelector = {
  tooltip: '選取標線樣式',
}

export const nlsTerminatorStyleSelector = {
  tooltip: '選取箭頭樣式',
}

/**
 * An entry may be longer than one character, for pointLabel() joins whole entries: index 28 gives
 * "一個" followed by "C". The entries must differ from one another, and so must their combinations,
 * or two reference points would share a label. The test also expects the first entry to be "一個",
 * so changing it means changing the test.
 */
export const nlsLetters = {
  1: '一個',
  2: '乙',
  3: 'C',
  4: 'D',
  5: '東',
  6: 'F',
  7: 'G',
  8: 'H',
  9: '一世',
  10: 'Ĵ',
  11: '鉀',
  12: '升',
  13: 'M',
  14: '北',
  15: '哦',
  16: '磷',
  17: 'Q',
  18: '電阻',
  19: '南',
  20: '噸',
  21: '你',
  22: '伏',
  23: '西',
  24: 'X',
  25: 'Y',
  26: 'Z',
}

/**
 * 位置 is the arrow's place on the line, as against 樣式, its look, in nlsTerminatorStyleSelector.
 */
export const nlsTerminatorTypeSelector = {
  tooltip: '選取箭頭位置',
}
