import { expect, test, vi } from 'vitest'
import { showMap, sourceOf, useStandIn } from '../../../dev/standIn/page.testing'
import { Topic } from '../../tenum'
import { subscribe } from '../../topic'
import { storeForPrint } from '../print/storedForPrint'

test('who prints or exports while the server of the map fails learns that only its last picture is there', async () => {
  const standIn = useStandIn()
  const { editor } = await showMap(sourceOf(standIn, 'Bing'))
  const warn = vi.fn()
  subscribe(Topic.showWarningMessage, warn)
  const outputs = [
    () => storeForPrint({ zoomTo: { left: -3000, top: 2000, width: 5000, height: 4000 } }),
    () => new Promise((resolve, reject) => editor.exportImage({}, resolve, reject)),
  ]
  for (const output of outputs) {
    await standIn.behave({ mode: 'refuse' })
    await output()
    expect(warn.mock.calls.splice(0)).toEqual([
      [expect.stringContaining('only the part that was last in view'), ''],
    ])
    await standIn.behave({ mode: 'work' })
    await output()
    expect(warn).not.toHaveBeenCalled()
  }
})
