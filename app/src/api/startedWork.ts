import type { Editor } from '../windows/editorApi'
import type { KeptDiagram, OpenWork } from '../windows/handedDiagram'

const NOTHING: Pick<KeptDiagram, 'text' | 'isUnsaved' | 'file' | 'view'> = {
  text: '',
  isUnsaved: false,
  file: {},
  view: { x: 0, y: 0, width: 0, height: 0 },
}

const beforeStart: OpenWork = {
  findState: () => '',
  look: () => NOTHING,
  describe: () => ({}),
  findDownload: () => undefined,
  mayBeLost: () => false,
}

/** A host may open its window before it has started the editor, which has no diagram until then. */
export function onceStarted(editor: Editor, work: OpenWork): OpenWork {
  const now = () => (editor.isStarted ? work : beforeStart)
  return {
    findState: () => now().findState(),
    look: (isLeaving) => now().look(isLeaving),
    describe: (isLeaving) => now().describe(isLeaving),
    findDownload: () => now().findDownload(),
    mayBeLost: () => now().mayBeLost(),
  }
}
