import type { TemplateChange, TemplateRecord, TemplateSummary } from '../../templates/templateRecord'

const ADDRESS = 'service:/templates'

/** Somebody has changed or deleted the template since it was read. */
export class TemplateOvertaken extends Error {
  constructor(
    readonly isDeleted: boolean,
    message: string,
  ) {
    super(message)
  }
}

/** By the status of the reply: whether the template is gone. */
const OVERTAKEN = new Map([
  [409, true],
  [412, false],
])

/** Fails with the text of the reply. */
async function request(path: string, options?: RequestInit): Promise<string> {
  const reply = await fetch(`${ADDRESS}/${path}`, options)
  const text = await reply.text()
  if (reply.ok) return text
  const isDeleted = OVERTAKEN.get(reply.status)
  throw isDeleted === undefined ? new Error(text) : new TemplateOvertaken(isDeleted, text)
}

export const getGroups = async (): Promise<string[]> => JSON.parse(await request('groups/en'))

/** @param group empty for the default group, nothing for all groups */
export async function findTemplates(group: string | undefined, search: string): Promise<TemplateSummary[]> {
  const path = group === undefined ? 'allgroups/en' : `group/en${group && `/${encodeURIComponent(group)}`}`
  return JSON.parse(await request(search ? `${path}?${new URLSearchParams({ s: search })}` : path))
}

export const getDiagram = (id: string) => request(`template/en/${encodeURIComponent(id)}`)

/** @returns the template's id */
export const saveTemplate = (record: TemplateChange) =>
  request('template/en?file=true', { method: 'POST', body: JSON.stringify(record) })

/** @param seen as it is shown to the user */
export const deleteTemplate = (seen: Partial<TemplateRecord>) =>
  request(`template/en/${encodeURIComponent(seen.templateId!)}`, {
    method: 'DELETE',
    body: JSON.stringify(seen),
  })
