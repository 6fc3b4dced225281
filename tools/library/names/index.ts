/**
 * Names, folders, tips and keywords by their English text. After the name of a thing come the other words
 * by which it is looked for, joined by "|"; a keyword may become several. One and many needn't both be there.
 * The folder "Labels" must be called as the editor's own texts call it, which adds the host's labels to it.
 */
import type { Translate } from '../catalog'
import { arabic } from './ar-eg'
import { english } from './en-us'
import { spanish } from './es-es'
import { italian } from './it-it'
import { chinese } from './zh-tw'

export const tables = { 'ar-eg': arabic, 'es-es': spanish, 'it-it': italian, 'zh-tw': chinese }

export const translators: Record<string, Translate> = {
  'en-us': (text) => (english[text] ? `${text}|${english[text]}` : text),
}

for (const [locale, table] of Object.entries(tables)) translators[locale] = (text) => table[text] ?? text
