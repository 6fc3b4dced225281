/** What a list says of a template: everything but its diagram. */
export interface TemplateSummary {
  templateId: string
  /** Empty for the default group. */
  groupName: string
  name: string
  description?: string | null
  keywords?: string | null
  /** Where on earth the diagram lies, as the editor gave it. */
  location?: unknown
}

/** A template as it is saved and as its file holds it; a new one has no id yet. */
export interface TemplateRecord extends Omit<TemplateSummary, 'templateId'> {
  templateId?: string
  templateSvg: string
}

/** A template to save, and what its user has read of it: a colleague may have saved another one meanwhile. */
export interface TemplateChange extends TemplateRecord {
  previous?: TemplateRecord
}

const SHOWN = ['groupName', 'name', 'description', 'keywords', 'templateSvg'] as const

/** For their users; where they lie on earth comes with the diagram. */
export const areSameTemplates = (a: TemplateRecord, b: TemplateRecord) =>
  SHOWN.every((key) => (a[key] ?? '') === (b[key] ?? ''))

const isText = (value: unknown) => typeof value === 'string'
const isFilled = (value: unknown) => isText(value) && value !== ''

/** @returns nothing for a text that holds no template */
export function parseTemplateRecord(text: string): TemplateChange | undefined {
  try {
    const { source: _source, ...record } = JSON.parse(text.replace(/^\uFEFF/, ''))
    const valid =
      (record.templateId === undefined || isText(record.templateId)) &&
      isText(record.groupName) &&
      isFilled(record.name) &&
      isText(record.description ?? '') &&
      isText(record.keywords ?? '') &&
      isFilled(record.templateSvg)
    return valid ? record : undefined
  } catch {
    return undefined
  }
}
