import { getLocale } from '../../utility/i18n'

/** The languages of the labels, in their order between the bars. */
const LANGUAGES = ['en-US', 'es-ES', 'ar-EG', 'it-IT', 'zh-TW']

/** Labels by the id that the library's items name, in the order in which they are listed. */
export type SymbolTable = Readonly<Record<string, string>>

/** In the window's language, else in English. */
export function labelOf(labels: string): string {
  const index = LANGUAGES.findIndex((language) => language.includes(getLocale()))
  return labels.split(' | ')[Math.max(0, index)]
}

/** Streets, FieldMeasurements, Structures and System are missing: they can't be switched off. */
export const symbolCollectionTable: SymbolTable = {
  AircraftCivilian: 'Aircraft Civilian | Aeronaves civiles | طائرات مدنية | Aeromobili civili | 民用航空器',
  AircraftMilitary:
    'Aircraft Military | Aeronaves militares | طائرات عسكرية | Aeromobili militari | 軍用航空器',
  DWI: 'DWI | Conducción en estado de embriaguez | القيادة تحت تأثير المسكر | Guida in stato di ebbrezza | 酒後駕車',
  FireSafetyPlan:
    'Fire Safety Plan | Plan de seguridad contra incendios | خطة السلامة من الحريق | Piano antincendio | 消防安全計畫',
  IndoorCleaning: 'Indoor Cleaning | Interior: limpieza | داخلي: التنظيف | Interni: pulizia | 室內清潔',
  IndoorFurnishings: 'Indoor Furnishings | Interior: mobiliario | داخلي: الأثاث | Interni: arredi | 室內家具',
  InspectionBuilding:
    'Inspection Building | Inspección: edificios | المعاينة: المباني | Ispezione: edifici | 檢查：建築物',
  InspectionClassofFire:
    'Inspection Class of Fire | Inspección: clase de fuego | المعاينة: فئة الحريق | Ispezione: classe di incendio | 檢查：火災類別',
  InspectionFDConnections:
    'Inspection FD Connections | Inspección: tomas de bomberos | المعاينة: وصلات الإطفاء | Ispezione: attacchi per i vigili del fuoco | 檢查：消防送水口',
  InspectionHomeInspection:
    'Inspection Home Inspection | Inspección: viviendas | المعاينة: المنازل | Ispezione: abitazioni | 檢查：住宅',
  InspectionPestControl:
    'Inspection Pest Control | Inspección: control de plagas | المعاينة: مكافحة الآفات | Ispezione: disinfestazione | 檢查：病蟲害防治',
  InvestigationAlcoholandDrug:
    'Investigation Alcohol and Drug | Investigación: alcohol y drogas | التحقيق: الكحول والمخدرات | Indagini: alcol e droghe | 調查：酒精與毒品',
  InvestigationBlastRadius:
    "Investigation Blast Radius | Investigación: radio de explosión | التحقيق: نطاق الانفجار | Indagini: raggio dell'esplosione | 調查：爆炸半徑",
  InvestigationBloodMarkings:
    'Investigation Blood Markings | Investigación: manchas de sangre | التحقيق: آثار الدماء | Indagini: tracce di sangue | 調查：血跡',
  InvestigationBurnPatterns:
    'Investigation Burn Patterns | Investigación: patrones de quemado | التحقيق: أنماط الاحتراق | Indagini: tracce di combustione | 調查：燃燒痕跡',
  InvestigationCharSymbols:
    'Investigation Char Symbols | Investigación: símbolos de carbonización | التحقيق: رموز التفحم | Indagini: simboli di carbonizzazione | 調查：碳化符號',
  InvestigationCluesandClueTags:
    'Investigation Clues and Clue Tags | Investigación: indicios y marcadores | التحقيق: الأدلة وعلاماتها | Indagini: indizi e cartellini | 調查：跡證與跡證標牌',
  InvestigationCollision:
    'Investigation Collision | Investigación: colisión | التحقيق: التصادم | Indagini: incidente | 調查：碰撞',
  InvestigationHazmatPlacards:
    'Investigation Hazmat Placards | Investigación: placas de mercancías peligrosas | التحقيق: لوحات المواد الخطرة | Indagini: pannelli per merci pericolose | 調查：危險物品標示牌',
  InvestigationIndicatorsandArrows:
    'Investigation Indicators and Arrows | Investigación: indicadores y flechas | التحقيق: المؤشرات والأسهم | Indagini: indicatori e frecce | 調查：指標與箭頭',
  InvestigationRoofTypes:
    'Investigation Roof Types | Investigación: tipos de tejado | التحقيق: أنواع الأسقف | Indagini: tipi di tetto | 調查：屋頂類型',
  InvestigationStarters:
    'Investigation Starters | Investigación: fuentes de ignición | التحقيق: مصادر الإشعال | Indagini: inneschi | 調查：引火物',
  VostralRail: 'Vostral Rail | Ferrocarril Vostral | سكك حديد Vostral | Ferrovia Vostral | Vostral 鐵路',
  MappingERS: 'Mapping ERS | Cartografía: ERS | الخرائط: ERS | Cartografia: ERS | 製圖：ERS',
  MappingHazmat:
    'Mapping Hazmat | Cartografía: materiales peligrosos | الخرائط: المواد الخطرة | Cartografia: materiali pericolosi | 製圖：危險物品',
  MappingMarkings:
    'Mapping Markings | Cartografía: marcas | الخرائط: العلامات | Cartografia: contrassegni | 製圖：標記',
  MappingNFPA: 'Mapping NFPA | Cartografía: NFPA | الخرائط: NFPA | Cartografia: NFPA | 製圖：NFPA',
  MappingWildLand:
    'Mapping Wildland | Cartografía: zonas forestales | الخرائط: البراري | Cartografia: aree boschive | 製圖：林野',
  MarineBoats: 'Marine Boats | Náutica: embarcaciones | بحري: القوارب | Nautica: barche | 海事：小船',
  MarineMaritime:
    'Marine Maritime | Náutica: marítimo | بحري: الشؤون البحرية | Nautica: marittimo | 海事：航海',
  MarineShippingContainers:
    'Marine Shipping Containers | Náutica: contenedores | بحري: حاويات الشحن | Nautica: container | 海事：貨櫃',
  MarineShips: 'Marine Ships | Náutica: buques | بحري: السفن | Nautica: navi | 海事：船舶',
  MarineWaterNavigation:
    'Marine Water Navigation | Náutica: navegación | بحري: الملاحة | Nautica: navigazione | 海事：水上導航',
  MarineWaterRescue:
    'Marine Water Rescue | Náutica: rescate acuático | بحري: الإنقاذ المائي | Nautica: soccorso in acqua | 海事：水上救援',
  NHTSA: 'NHTSA | NHTSA | NHTSA | NHTSA | NHTSA',
  NumberedShapeLabels:
    'Numbered Shape Labels | Etiquetas numeradas | تسميات مرقمة | Etichette numerate | 編號標籤',
  ObjectsAirport: 'Objects Airport | Objetos: aeropuerto | أشياء: المطار | Oggetti: aeroporto | 物件：機場',
  ObjectsOrdnanceDisposal:
    'Objects Ordnance Disposal | Objetos: desactivación de explosivos | أشياء: إبطال المتفجرات | Oggetti: bonifica di ordigni | 物件：爆裂物處理',
  ObjectsOther: 'Objects Other | Objetos: otros | أشياء: أخرى | Oggetti: altro | 物件：其他',
  ObjectsPersonalEffects:
    'Objects Personal Effects | Objetos: efectos personales | أشياء: المتعلقات الشخصية | Oggetti: effetti personali | 物件：個人物品',
  ObjectsShoring:
    'Objects Shoring | Objetos: apuntalamiento | أشياء: التدعيم | Oggetti: puntellamento | 物件：支撐',
  ObjectsSuppression:
    'Objects Suppression | Objetos: extinción | أشياء: الإطفاء | Oggetti: estinzione | 物件：滅火',
  ObjectsTools: 'Objects Tools | Objetos: herramientas | أشياء: الأدوات | Oggetti: attrezzi | 物件：工具',
  ObjectsWeapons: 'Objects Weapons | Objetos: armas | أشياء: الأسلحة | Oggetti: armi | 物件：武器',
  OutdoorAnimals: 'Outdoor Animals | Exterior: animales | خارجي: الحيوانات | Esterni: animali | 戶外：動物',
  OutdoorBarriers:
    'Outdoor Barriers | Exterior: barreras | خارجي: الحواجز | Esterni: barriere | 戶外：障礙物',
  OutdoorTerrain: 'Outdoor Terrain | Exterior: terreno | خارجي: التضاريس | Esterni: terreno | 戶外：地形',
  OutdoorToysandRecreation:
    'Outdoor Toys and Recreation | Exterior: juguetes y ocio | خارجي: الألعاب والترفيه | Esterni: giochi e tempo libero | 戶外：玩具與休閒',
  OutdoorUtilities:
    'Outdoor Utilities | Exterior: servicios públicos | خارجي: المرافق | Esterni: servizi pubblici | 戶外：公用設施',
  OutdoorVegetation:
    'Outdoor Vegetation | Exterior: vegetación | خارجي: النباتات | Esterni: vegetazione | 戶外：植被',
  PersonBodyandParts:
    'Person Body and Parts | Persona: cuerpo y partes | الأشخاص: الجسم وأجزاؤه | Persona: corpo e parti | 人物：身體與部位',
  PersonBubbleman:
    'Person Bubbleman | Persona: figura esquemática | الأشخاص: شكل مبسط | Persona: figura stilizzata | 人物：簡化人形',
  PersonSkeletal:
    'Person Skeletal | Persona: esqueleto | الأشخاص: الهيكل العظمي | Persona: scheletro | 人物：骨骼',
  PersonClothing: 'Person Clothing | Persona: ropa | الأشخاص: الملابس | Persona: indumenti | 人物：衣物',
  PersonBodilyInjury:
    'Person Bodily Injury | Persona: lesiones corporales | الأشخاص: الإصابات الجسدية | Persona: lesioni corporali | 人物：身體傷害',
  PersonInjury: 'Person Injury | Persona: heridas | الأشخاص: الجروح | Persona: ferite | 人物：傷口',
  PersonPrintsandTracks:
    'Person Prints and Tracks | Persona: huellas y rastros | الأشخاص: البصمات والآثار | Persona: impronte e tracce | 人物：印痕與足跡',
  RadiationTools:
    'Radiation Tools | Instrumentos de radiación | أدوات الإشعاع | Strumenti per radiazioni | 輻射工具',
  RoadwayBarrelsandCones:
    'Roadway Barrels and Cones | Vía: bidones y conos | الطريق: البراميل والأقماع | Strada: fusti e coni | 道路：交通桶與交通錐',
  RoadwayLaneMarkers:
    'Roadway Lane Markers | Vía: marcas de carril | الطريق: علامات الحارات | Strada: segnaletica di corsia | 道路：車道標記',
  RoadwayMarks: 'Roadway Marks | Vía: huellas | الطريق: الآثار | Strada: tracce | 道路：痕跡',
  RoadwayRailroadSigns:
    'Roadway Railroad Signs | Vía: señales ferroviarias | الطريق: لافتات السكك الحديدية | Strada: segnali ferroviari | 道路：鐵路標誌',
  RoadwayRoadside:
    'Roadway Roadside | Vía: márgenes | الطريق: جانب الطريق | Strada: bordo strada | 道路：路側',
  RoadwaySignals:
    'Roadway Signals | Vía: semáforos | الطريق: الإشارات الضوئية | Strada: semafori | 道路：號誌',
  RoadwaySigns: 'Roadway Signs | Vía: señales | الطريق: اللافتات | Strada: segnali | 道路：標誌',
  VehicleCommercial:
    'Vehicle Commercial | Vehículos comerciales | مركبات تجارية | Veicoli commerciali | 商用車輛',
  VehicleEmergency:
    'Vehicle Emergency | Vehículos de emergencia | مركبات الطوارئ | Veicoli di emergenza | 緊急車輛',
  VehicleFire: 'Vehicle Fire | Vehículos de bomberos | مركبات الإطفاء | Veicoli antincendio | 消防車輛',
  VehicleHorseDrawn:
    'Vehicle Horse Drawn | Vehículos de tracción animal | عربات تجرها الخيول | Veicoli a trazione animale | 馬車',
  VehicleLabels:
    'Vehicle Labels | Etiquetas de vehículos | تسميات المركبات | Etichette dei veicoli | 車輛標籤',
  VehicleMilitary: 'Vehicle Military | Vehículos militares | مركبات عسكرية | Veicoli militari | 軍用車輛',
  VehicleParts: 'Vehicle Parts | Piezas de vehículos | أجزاء المركبات | Parti di veicoli | 車輛零件',
  VehiclePassenger: 'Vehicle Passenger | Turismos | سيارات الركوب | Autovetture | 小客車',
  VehiclePersonal:
    'Vehicle Personal | Vehículos personales | مركبات شخصية | Veicoli personali | 個人交通工具',
  VehicleRail:
    'Vehicle Rail | Vehículos ferroviarios | مركبات السكك الحديدية | Veicoli ferroviari | 軌道車輛',
  VehicleRecreation:
    'Vehicle Recreation | Vehículos recreativos | مركبات ترفيهية | Veicoli ricreativi | 休閒車輛',
  VehicleTrailer: 'Vehicle Trailer | Remolques | مقطورات | Rimorchi | 拖車',
}

export const symbolRegionTable: SymbolTable = {
  EG: 'Egypt | Egipto | مصر | Egitto | 埃及',
  ES: 'Spain | España | إسبانيا | Spagna | 西班牙',
  GB: 'Great Britain | Gran Bretaña | بريطانيا العظمى | Gran Bretagna | 英國',
  IT: 'Italy | Italia | إيطاليا | Italia | 義大利',
  'MS-Imperial':
    'Measurement System: US | Sistema de medidas: EE. UU. | نظام القياس: الأمريكي | Sistema di misura: USA | 度量衡：美制',
  'MS-Metric':
    'Measurement System: Metric | Sistema de medidas: métrico | نظام القياس: المتري | Sistema di misura: metrico | 度量衡：公制',
  SA: 'Saudi Arabia | Arabia Saudí | المملكة العربية السعودية | Arabia Saudita | 沙烏地阿拉伯',
  TW: 'Taiwan | Taiwán | تايوان | Taiwan | 臺灣',
  US: 'United States | Estados Unidos | الولايات المتحدة | Stati Uniti | 美國',
}
