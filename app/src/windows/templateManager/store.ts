import type { TemplateRecord, TemplateSummary } from '../../templates/templateRecord'

const ADDRESS = 'service:/templates'
const CONFLICT = 409

/** The template has been deleted since it was read. */
export class TemplateGone extends Error {}

/** Fails with the text of the reply. */
async function request(path: string, options?: RequestInit): Promise<string> {
  const reply = await fetch(`${ADDRESS}/${path}`, options)
  const text = await reply.text()
  if (!reply.ok) throw reply.status === CONFLICT ? new TemplateGone(text) : new Error(text)
  return text
}

export const getGroups = async (): Promise<string[]> => JSON.parse(await request('groups/en'))

/** @param group empty for the default group, nothing for all groups */
export async function findTemplates(group: string | undefined, search: string): Promise<TemplateSummary[]> {
  const path = group === undefined ? 'allgroups/en' : `group/en${group && `/${encodeURIComponent(group)}`}`
  return JSON.parse(await request(search ? `${path}?${new URLSearchParams({ s: search })}` : path))
}

export const getDiagram = (id: string) => request(`template/en/${encodeURIComponent(id)}`)

/** @returns the template's id */
export const saveTemplate = (record: TemplateRecord) =>
  request('template/en?file=true', { method: 'POST', body: JSON.stringify(record) })

export const deleteTemplate = (id: string) =>
  request(`template/en/${encodeURIComponent(id)}`, { method: 'DELETE' })
