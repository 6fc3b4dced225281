// biome-ignore-all lint/suspicious/noTemplateCurlyInString: placeholders of format()

export const nls_Shapes = {
  line: 'خط',
  arc: 'قوس',
  callout: 'وسيلة شرح',
  dimensionLine: 'خط أبعاد',
  measuringTape: 'شريط قياس',
  polyArc: 'خطوط متصلة',
  closedPolyArc: 'شكل مغلق',
  rect: 'مستطيل',
  square: 'مربع',
  circle: 'دائرة',
  ellipse: 'شكل بيضاوي',
  textBox: 'مربع نص',
  text: 'نص',
  crosswalk: 'معبر مشاة',
  street: 'شارع',
  streetStraight: 'مستقيم',
  streetCurved: 'منحنٍ',
  streetClosed: 'مغلق',
  streetRoundabout: 'دوّار',
  stripe: 'خط الطريق',
  parkingStalls: 'أماكن انتظار',
  stairs: 'سلم',
  counterTop: 'سطح منضدة',
  structure: 'مبنى',
  view: 'منظر',
  lineDesc: 'رسم خط',
  arcDesc: 'رسم قوس',
  calloutDesc: 'رسم وسيلة شرح (ALT/Option+C)',
  dimensionLineDesc: 'رسم خط أبعاد (ALT/Option+D)',
  measuringTapeDesc: 'رسم شريط قياس',
  polyArcDesc: 'رسم خطوط متصلة',
  closedPolyArcDesc: 'رسم شكل مغلق',
  rectDesc: 'رسم مستطيل',
  squareDesc: 'رسم مربع',
  circleDesc: 'رسم دائرة',
  ellipseDesc: 'رسم شكل بيضاوي',
  textBoxDesc: 'رسم مربع نص (ALT/Option+T)',
  crosswalkDesc: 'رسم معبر مشاة',
  streetDesc: 'رسم شارع',
  stripeDesc: 'رسم خط طريق (ALT/Option+F)',
  parkingStallsDesc: 'رسم أماكن انتظار',
  stairsDesc: 'رسم سلم',
  counterTopDesc: 'رسم سطح منضدة',
  structureDesc: 'رسم مبنى',
  structureMeasuredDesc: 'رسم مبنى وإدخال قياساته',
  viewDesc: 'رسم شكل منظر',
}

export const nlsColorPalette = {
  white: 'أبيض',
  black: 'أسود',
  whiteSmoke: 'أبيض دخاني',
  lightGray: 'رمادي فاتح',
  silver: 'فضي',
  gray: 'رمادي',
  slateGray: 'رمادي أردوازي',
  red: 'أحمر',
  darkRed: 'أحمر داكن',
  fireBrick: 'أحمر طوبي',
  salmon: 'سلموني',
  blue: 'أزرق',
  dodgerBlue: 'أزرق زاهٍ',
  lightSteelBlue: 'أزرق فولاذي فاتح',
  lightBlue: 'أزرق فاتح',
  midnightBlue: 'كحلي',
  brown: 'بني',
  saddleBrown: 'بني جلدي',
  tan: 'بني فاتح',
  wheat: 'قمحي',
  green: 'أخضر',
  darkGreen: 'أخضر داكن',
  oliveDrab: 'زيتوني',
  darkSeaGreen: 'أخضر بحري داكن',
  yellow: 'أصفر',
  lemonChiffon: 'ليموني فاتح',
  khaki: 'كاكي',
  gold: 'ذهبي',
  orange: 'برتقالي',
  coral: 'مرجاني',
  purple: 'بنفسجي',
  darkSlateBlue: 'أزرق أردوازي داكن',
  pink: 'وردي',
  paleVioletRed: 'أحمر بنفسجي باهت',
  transparent: 'شفاف',
  moreColors: 'ألوان أخرى',
  close: 'إغلاق',
}

export const nls_XYMeasurement = {
  labelXPlus: 'س+',
  labelXMinus: 'س-',
  labelYPlus: 'ص+',
  labelYMinus: 'ص-',
  importMeasurements: 'استيراد القياسات من ملف CSV',
  unableToImportTitle: 'تعذر استيراد القياسات من الملف',
  unableToImportMsg: 'لا يحتوي الملف على بيانات CSV صالحة.',
  noDataMsg: 'لا يحتوي هذا الملف على أي بيانات.',
  dataColumnErr: 'يجب أن يحتوي الملف على ثلاثة أعمدة بيانات على الأقل.',
  rowTruncationMsg: 'يحتوي الملف على صفوف كثيرة جدًا. سيتم استيراد الـ {rowLimit} صف الأولى فقط.',
  colTruncationMsg: 'أعمدة هذا الملف أكثر مما يمكن عرضه. تظهر الـ {colLimit} عمود الأولى فقط.',
  nonNumericRowMsg: 'لا يمكن استيراد الصفوف التي قيم س أو ص فيها غير رقمية.',
  selectADifferentFile: 'اختيار ملف آخر',
  hasHeaderRow: 'يحتوي هذا الملف على صف عناوين',
  xyUnitOfMeasure: 'وحدة قياس س-ص',
  resetColumnMappings: 'إعادة تعيين ربط الأعمدة',
  importLabel: 'استيراد',
  cancel: 'إلغاء',
  row: 'صف',
  column: 'عمود',
  colId: 'رقم',
  colX: 'س',
  colY: 'ص',
  colDescription: 'الوصف',
  overwriteData: 'هل تريد استبدال نقاط القياس الموجودة؟',
  overwriteDataMsg:
    'ستستبدل هذه العملية نقاط القياس الموجودة لهذا الشكل. انقر "موافق" للمتابعة، أو "إلغاء" للتوقف.',
}

export const nlsTriangulationNetworkMeasurementsGrid = {
  id: 'رقم',
  description: 'الوصف',
  pt1: 'نقطة 1',
  pt2: 'نقطة 2',
  distance1: 'مسافة 1',
  distance2: 'مسافة 2',
  direction: 'الاتجاه',
  shaded: 'مظلل',
  unshaded: 'غير مظلل',
  visibleIdHint: 'أدخل رقم تعريف أو وصفًا قصيرًا لنقطة القياس هذه.\n\nاضغط Tab للتقدم في الجدول.',
  descriptionHint:
    'صف الدليل الموجود عند نقطة القياس هذه.\n\nاضغط Tab للتقدم في الجدول. اضغط Shift + Tab للرجوع.',
  pt1Hint: 'كل نقطة مرجعية في المخطط تحمل حرفًا. اختر حرف النقطة المرجعية الأولى التي أُخذ منها القياس.',
  pt2Hint: 'كل نقطة مرجعية في المخطط تحمل حرفًا. اختر حرف النقطة المرجعية الثانية التي أُخذ منها القياس.',
  distance1Hint: 'أدخل المسافة من النقطة المرجعية ${refPt} إلى الدليل.',
  distance2Hint: 'أدخل المسافة من النقطة المرجعية ${refPt} إلى الدليل.',
  directionHint:
    'اختر "مظلل" أو "غير مظلل" لتحديد موضع الدليل بالنسبة إلى النقطتين المرجعيتين ${refPt1} و ${refPt2}.',
  notEnoughRefPts: 'النقاط المرجعية غير كافية',
  notEnoughRefPtsTxt:
    'تتطلب طريقة القياس بالتثليث نقطتين مرجعيتين على الأقل.\n\nأغلق هذه النافذة ثم ضع نقطة مرجعية أخرى على الرسم وافتح جزء الخصائص مرة أخرى.',
  distanceErrorTxt:
    'إحدى المسافتين أو كلتاهما غير صحيحة لنقطة القياس ${visibleId}.\n\nلا توجد نقاط تقاطع بين الدائرتين المتمركزتين عند النقطتين المرجعيتين ${pt1} و ${pt2} بنصفي القطر ${distance1} و ${distance2}.',
  outsideCanvasErrorTxt:
    'نقطة القياس ${visibleId} خارج حدود لوحة الرسم.\n\nجرّب مسافات أصغر للنقطتين المرجعيتين ${pt1} و ${pt2}.',
  rowPtError: 'لا يمكن أن تكون "نقطة 1" و "نقطة 2" النقطة نفسها.',
  distanceError: 'يجب أن تكون المسافة رقمًا صالحًا غير سالب.',
}

export const nlsStationLineMarkerGrid = {
  markerId: 'رقم',
  description: 'الوصف',
  station: 'المحطة',
  direction: 'الاتجاه',
  distance: 'المسافة',
  markerIdMessage: 'أدخل النص القصير الذي يظهر بجوار النقطة في المخطط.',
  descriptionMessage: 'صف الدليل الموجود عند النقطة.',
  stationMessage: 'أدخل مسافة المحطة بالصيغة N+M حيث N رقم المقطع و M المسافة داخل المقطع.',
  stationMessage2: 'أدخل المسافة من نقطة الصفر على طول خط المحطات.',
  stationNoIncrementMessage: 'أدخل المسافة من نقطة الصفر على طول خط المحطات.',
  directionMessage: 'اختر "يسار" أو "يمين" لبيان اتجاه المحطة بالنسبة إلى بداية خط المحطات.',
  directionMessage2: 'اختر "أعلى" أو "أسفل" لبيان اتجاه المحطة بالنسبة إلى بداية خط المحطات.',
  distanceMessage: 'أدخل المسافة من خط المحطات إلى النقطة.',
  stationLineIncrement:
    '<div style="margin-bottom: 7px;">إذا قسمت خط المحطات إلى مقاطع، فأدخل طول المقطع (بوحدة ${unitTxt}).</div>إذا أُخذت كل القياسات من نقطة الصفر، فأدخل 0.',
  stationLineErrorMsg: 'يجب أن تكون قيمة المحطة رقمًا لا يزيد على ${val}.',
  distanceErrorMsg: 'يجب أن تكون المسافة رقمًا لا يزيد على ${val}',
  outOfDiagramMessage: 'نقطة القياس هذه خارج حدود المخطط. يرجى تعديل قيمة المسافة أو المحطة أو كلتيهما.',
}

export const nlsXYMeasurementMarkerGrid = {
  markerId: 'رقم',
  description: 'الوصف',
  x: 'س',
  y: 'ص',
  markerIdMessage: 'أدخل النص القصير الذي يظهر بجوار النقطة في المخطط.',
  descriptionMessage: 'صف الدليل الموجود عند النقطة.',
  xDistanceMessage: 'أدخل المسافة في الاتجاه "X" من الشكل إلى النقطة.',
  yDistanceMessage: 'أدخل المسافة في الاتجاه "ص" من الشكل إلى النقطة.',
  distanceErrorMsg: 'يجب أن تكون المسافة قياسًا رقميًا لا يزيد على ${val}.',
  outOfDiagramMessage: 'نقطة القياس هذه خارج حدود المخطط. يرجى تعديل قيمة س أو ص أو كلتيهما.',
  openRowsTitle: 'نقاط قياس غير مسجلة',
  openRowsMessage: 'ما كُتب في هذه الصفوف لا يحدد نقطة قياس:',
  dropRowsMessage: 'إذا تجاهلت هذه الصفوف، تُحذف النقاط الجديدة، وتحتفظ النقاط المسجلة بمسافاتها السابقة.',
  correctRows: 'تصحيح',
  dropRows: 'تجاهل هذه الصفوف',
}

export const nls_StationLine = {
  labelN: 'N',
  labelS: 'S',
  labelE: 'E',
  labelW: 'W',
  directionOptionRight: 'يمين (E)',
  directionOptionLeft: 'يسار (W)',
  directionOptionUp: 'أعلى (N)',
  directionOptionDown: 'أسفل (S)',
}

export const nlsMeasurement = {
  feet: ['ق', 'قدم', "'", '’', 'ft', 'feet'],
  inches: ['ب', 'بوصة', 'بوصات', '"', '”', 'in', 'inch', 'inches'],
  meters: ['م', 'متر', 'm', 'meters'],
  centimeters: ['سم', 'سنتيمتر', 'cm', 'centimeters'],
  feetAndInchesLabel: 'أقدام وبوصات',
  feetAndTenthsLabel: 'أقدام وأعشار',
  metersLabel: 'أمتار',
}

export const nlsCrosswalkStripeTypeSelector = {
  tooltip: 'اختيار نوع خطوط معبر المشاة',
  horizontal: 'قياسي',
  vertical: 'قاري',
  dashed: 'متقطع',
  zebra: 'مخطط مائل',
  ladder: 'سلمي',
}

export const nlsLaneDividerSelector = {
  noDivider: 'بلا',
  raisedDepressed: 'عريضة',
  painted: 'مرسومة',
  twoWayLeftTurnLane: 'حارة انعطاف يسار في اتجاهين',
  grass: 'عشبية',
}

export const nlsCalloutBoxTypeSelector = {
  tooltip: 'اختيار نوع مربع وسيلة الشرح',
  box: 'مربع',
  underline: 'تسطير',
  bare: 'بلا إطار',
}

export const nlsParkingStallStyleSelector = {
  standard: 'مستقيم',
  parallel1: 'موازٍ قياسي',
  parallel2: 'موازٍ مدمج',
}

export const nlsTextHorizontalAlignSelector = {
  tooltip: 'اختيار المحاذاة الأفقية',
  left: 'يسار',
  center: 'وسط',
  right: 'يمين',
}

export const nlsTextVerticalAlignSelector = {
  tooltip: 'اختيار المحاذاة الرأسية',
  top: 'أعلى',
  middle: 'وسط',
  bottom: 'أسفل',
}

export const nlsViewSelector = {
  diagramLabel: 'المخطط',
  allViewsLabel: 'كل المناظر',
  viewLabel: 'منظر',
}

export const nlsEvidenceTree = {
  listId: 'القائمة',
  itemId: 'المعرّف',
  code: 'الكود',
  name: 'الاسم',
  desc: 'الوصف',
}

export const nlsChangeAspect = {
  next: 'المنظور التالي',
  previous: 'المنظور السابق',
  nextTooltip: 'انقر للانتقال إلى المنظور التالي (ALT+O)',
  previousTooltip: 'انقر للانتقال إلى المنظور السابق (ALT+Shift+O)',
}

export const nlsFlipButton = {
  vertical: 'قلب رأسي',
  verticalTooltip: 'انقر لقلب الأشكال المحددة رأسيًا',
  horizontal: 'قلب أفقي',
  horizontalTooltip: 'انقر لقلب الأشكال المحددة أفقيًا',
  over: 'تغيير الاتجاه',
  overTooltip: 'انقر لتغيير الاتجاه',
}

export const nlsDirectionOfTravelSelector = {
  label: 'تغيير اتجاه السير',
  tooltip: 'انقر لتغيير اتجاه السير.',
}

export const nlsPocketDoorFlipSelector = {
  label: 'قلب',
  tooltip: 'نقل جيب الباب إلى الجانب الآخر من الفتحة',
}

export const nlsTextPositionSelector = {
  label: 'تغيير الموضع',
  tooltip: 'انقر لتغيير موضع النص',
}

export const nlsDegreeSpinner = {
  promptMessage: 'أدخل قيمة بالدرجات',
  errorMessage: 'أدخل قيمة بالدرجات',
}

export const nlsMeasurementSpinner = {
  promptMessage: 'أدخل قيمة بالأقدام أو بالأمتار',
  errorMessage: 'أدخل قيمة بالأقدام أو بالأمتار',
}

export const nlsMeasurementTextBox = {
  promptMessage: 'أدخل قيمة بالأقدام أو بالأمتار',
  errorMessage: 'أدخل قيمة بالأقدام أو بالأمتار',
  rangeMessage: 'يجب أن تكون القيمة بين @min و @max',
}

export const nlsNumberSpinner = {
  rangeMessage: 'يجب أن تكون القيمة بين @min و @max',
  outsideMessage: 'بهذه القيمة سيخرج الشكل عن حدود المخطط',
  refusedMessage: 'لا يمكن للشكل أن يأخذ هذه القيمة',
  unsureMessage: 'الفاصلة قبل ثلاثة أرقام قد تعني شيئين. اكتب 3.456 أو 3456.',
}

export const nlsTextStyle = {
  bold: 'غامق',
  italic: 'مائل',
  underline: 'تحته خط',
}

export const nlsActionButton = {
  tooltip: 'انقر لتحرير خصائص الشكل.',
}

export const nlsAlignToGridButton = {
  alignRulersAndGrid: 'محاذاة المساطر والشبكة',
}

export const nlsLaneDeleteButton = {
  removeLane: 'إزالة',
}

export const nlsLinePatternSelector = {
  tooltip: 'اختيار نقش الخط',
}

export const nlsStripePatternSelector = {
  tooltip: 'اختيار نقش خط الطريق',
}

export const nlsTerminatorStyleSelector = {
  tooltip: 'اختيار نمط السهم',
}

export const nlsLetters = {
  1: 'أ',
  2: 'ب',
  3: 'ج',
  4: 'د',
  5: 'ه',
  6: 'و',
  7: 'ز',
  8: 'ح',
  9: 'ط',
  10: 'ي',
  11: 'ك',
  12: 'ل',
  13: 'م',
  14: 'ن',
  15: 'س',
  16: 'ع',
  17: 'ف',
  18: 'ص',
  19: 'ق',
  20: 'ر',
  21: 'ش',
  22: 'ت',
  23: 'ث',
  24: 'خ',
  25: 'ذ',
  26: 'ض',
}

export const nlsTerminatorTypeSelector = {
  tooltip: 'اختيار موضع السهم',
}
