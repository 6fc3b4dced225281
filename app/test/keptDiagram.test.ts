import { expect, test } from 'vitest'
import { display, drawStreet, runWithPages, until } from './program.testing'

test.skipIf(!display)('whose editor has crashed goes on with his diagram', async () => {
  const { program, context, editor, answer } = await runWithPages()
  const isHandedOver = editor.waitForRequest(
    (request) => /kept.*/.test(request.url()) && `${request.postData()}`.includes('street'),
  )
  await drawStreet(editor)
  await isHandedOver
  const session = await context.newCDPSession(editor)
  session.send('Page.crash').catch(() => {})
  await answer('Open Again')
  const next = await until(() =>
    context.pages().find((page) => page !== editor && page.url().includes('editor')),
  )
  await next.locator('[kvr-agent="street"]').waitFor({ state: 'attached' })
  await next.close({ runBeforeUnload: true })
  await answer("Don't Save")
  expect(await program.code).toBe(0)
})
