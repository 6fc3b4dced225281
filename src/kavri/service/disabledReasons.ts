/*
 * Supplies the sentence that tells a user what is lacking while a command is disabled. The English
 * texts define which needs exist, the other languages must cover the same ones, and the set for
 * the page's locale is picked once, when the module loads. Callers therefore look a need up
 * directly and never deal with languages; a locale that changes later has no effect until the page
 * loads again.
 */
import { type Locale, pageLocale } from '../nls'

/**
 * The keys of this object are the source of the Need type. Adding a reason here makes the compiler
 * ask for it in each translation below; removing one makes it reject the translations that are
 * left over.
 */
const english = {
  selection: 'Select one or more shapes first.',
  severalShapes: 'Select two or more shapes first.',
  group: 'Select a group first.',
  aspects: 'Select a symbol that can be seen from several sides first.',
  text: 'There is no text that can be changed.',
  clipboard: 'Cut or copy shapes first.',
  undo: 'There is nothing to undo.',
  redo: 'There is nothing to redo.',
  view: 'Choose an active view first.',
  zoom: 'The drawing cannot be zoomed any further.',
  streetsLayer: 'Change to the Streets layer first.',
  structuresLayer: 'Change to the Structures layer first.',
  location: 'The picture does not tell where it was taken.',
  unbuilt: 'Not available in this version.',
}

/** What a command lacks while it is disabled. */
export type Need = keyof typeof english

/**
 * A complete set for one language. Since no key is optional, a forgotten translation is a compile
 * error and not an undefined text in the toolbar.
 */
type Reasons = Readonly<Record<Need, string>>

/**
 * Keyed by Locale, so a locale added in the nls module must get its texts here before the code
 * compiles. "en-us" and "zz-zz" refer to the same English object, so an edit to it shows in both.
 */
const reasons: Readonly<Record<Locale, Reasons>> = {
  'en-us': english,
  'zz-zz': english,
  'es-es': {
    selection: 'Seleccione primero una o más formas.',
    severalShapes: 'Seleccione primero dos o más formas.',
    group: 'Seleccione primero un grupo.',
    aspects: 'Seleccione primero un símbolo que pueda verse desde varios lados.',
    text: 'No hay ningún texto que se pueda cambiar.',
    clipboard: 'Corte o copie formas primero.',
    undo: 'No hay nada que deshacer.',
    redo: 'No hay nada que rehacer.',
    view: 'Elija primero una vista activa.',
    zoom: 'No se puede ampliar ni reducir más el dibujo.',
    streetsLayer: 'Cambie primero a la capa de calles.',
    structuresLayer: 'Cambie primero a la capa de estructuras.',
    location: 'La imagen no indica dónde se tomó.',
    unbuilt: 'No disponible en esta versión.',
  },
  'it-it': {
    selection: 'Selezionare prima una o più forme.',
    severalShapes: 'Selezionare prima due o più forme.',
    group: 'Selezionare prima un gruppo.',
    aspects: 'Selezionare prima un simbolo visibile da più lati.',
    text: 'Non c’è alcun testo da modificare.',
    clipboard: 'Tagliare o copiare prima delle forme.',
    undo: 'Non c’è nulla da annullare.',
    redo: 'Non c’è nulla da ripristinare.',
    view: 'Scegliere prima una vista attiva.',
    zoom: 'Il disegno non può essere ingrandito o ridotto oltre.',
    streetsLayer: 'Passare prima al livello delle strade.',
    structuresLayer: 'Passare prima al livello delle strutture.',
    location: 'L’immagine non indica dove è stata scattata.',
    unbuilt: 'Non disponibile in questa versione.',
  },
  'ar-eg': {
    selection: 'حدد شكلاً واحدًا أو أكثر أولاً.',
    severalShapes: 'حدد شكلين أو أكثر أولاً.',
    group: 'حدد مجموعة أولاً.',
    aspects: 'حدد أولاً رمزًا يمكن عرضه من عدة جوانب.',
    text: 'لا يوجد نص يمكن تغييره.',
    clipboard: 'قم بقص أشكال أو نسخها أولاً.',
    undo: 'لا يوجد ما يمكن التراجع عنه.',
    redo: 'لا يوجد ما يمكن إعادته.',
    view: 'اختر طريقة عرض نشطة أولاً.',
    zoom: 'لا يمكن تكبير الرسم أو تصغيره أكثر من ذلك.',
    streetsLayer: 'انتقل إلى طبقة الشوارع أولاً.',
    structuresLayer: 'انتقل إلى طبقة المنشآت أولاً.',
    location: 'لا تتضمن الصورة موقع التقاطها.',
    unbuilt: 'غير متاح في هذا الإصدار.',
  },
  'zh-tw': {
    selection: '請先選取一個或多個圖形。',
    severalShapes: '請先選取兩個或更多圖形。',
    group: '請先選取群組。',
    aspects: '請先選取可從多個方向檢視的符號。',
    text: '沒有可變更的文字。',
    clipboard: '請先剪下或複製圖形。',
    undo: '沒有可復原的動作。',
    redo: '沒有可重做的動作。',
    view: '請先選擇使用中的檢視。',
    zoom: '無法再縮放繪圖。',
    streetsLayer: '請先切換到街道圖層。',
    structuresLayer: '請先切換到結構圖層。',
    location: '圖片未包含拍攝地點。',
    unbuilt: '此版本尚不提供。',
  },
}

/** What to do before a disabled command can run, in the language of the page. */
export const disabledReasons = reasons[pageLocale]
