import type { Translate } from '../catalog'

const english: Translate = (text) => text

export const translators: Record<string, Translate> = {
  'en-us': english,
  'ar-eg': english,
  'es-es': english,
  'it-it': english,
  'zh-tw': english,
}
