import { loadWithTransaction } from '../documents/load'

export function loadDiagramFile(file: unknown): void {
  if (file instanceof File) void file.text().then((text) => loadWithTransaction(text, () => {}))
}
