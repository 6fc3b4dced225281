import { expect, test } from 'vitest'
import { judge } from './layers.mjs'

test.each([
  ['src/kavri/utility/Matrix.ts', 'src/kavri/shape/agents', 'higher'],
  ['src/kavri/shape/roles.ts', 'src/kavri/diagram/Layer', 'higher'],
  ['src/kavri/pane/toolbar/index.ts', 'src/kavri/EditorMain', 'higher'],
  ['src/kavri/streets/layout.ts', 'src/kavri/kavri', 'pure core'],
  ['app/src/main.ts', 'app/test/program.testing', 'tests only'],
  ['app/src/diagramFiles.ts', 'src/kavri/diagram/Layer', 'only functions of utility'],
  ['src/kavri/editor/saving.ts', 'app/src/diagramFiles', 'desktop program'],
  ['app/src/diagramFiles.ts', 'src/kavri/utility/zip', undefined],
  ['src/kavri/diagram/Layer.ts', 'src/kavri/shape/agents', undefined],
  ['src/kavri/shape/roles.ts', 'src/kavri/kavri', undefined],
  ['src/embedding/publishEditor.ts', 'src/kavri/EditorMain', undefined],
])('%s imports %s: %s', (file, imported, fault) => {
  if (fault) expect(judge(file, imported)).toContain(fault)
  else expect(judge(file, imported)).toBeUndefined()
})
