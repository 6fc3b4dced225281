import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { Topic } from '../../tenum'
import { releaseAll, subscribe } from '../../topic'
import { Button, ConfirmDialog, Dialog, type DialogOptions, ErrorDialog, type Widget } from '../index'

const made: Widget[] = []
const keep = <T extends Widget>(widget: T): T => {
  made.push(widget)
  return widget
}
const dialog = (options: DialogOptions = {}) => keep(new Dialog({ duration: 20, ...options }))
const zOf = (widget: Widget) => Number(widget.domNode.style.zIndex)
const cover = () => document.querySelector<HTMLElement>('.kvr-ui-cover')

afterEach(() => {
  for (const widget of made.splice(0)) widget.destroy()
  releaseAll()
})

test('dialogs stack upwards, and the cover lies under the uppermost modal one', async () => {
  const [lower, upper, tool] = [dialog(), dialog(), dialog()]
  await lower.present()
  expect([zOf(lower), Number(cover()?.style.zIndex)]).toEqual([2100, 2099])
  await upper.present()
  expect([zOf(upper), Number(cover()?.style.zIndex)]).toEqual([2102, 2101])
  await upper.hide()
  expect(cover()?.style.zIndex).toBe('2099')
  await tool.present(false)
  expect([zOf(tool), cover()?.style.zIndex]).toEqual([2102, '2099'])
  await tool.hide()
  expect(cover()?.style.zIndex).toBe('2099')
  await lower.hide()
  expect(cover()).toBeNull()
})

test('a dialog that is asked for twice while it fades in leaves no cover behind', async () => {
  const one = dialog()
  void one.present()
  await one.present()
  await one.hide()
  expect(cover()).toBeNull()
})

test('the host hears of modal dialogs only, once each, also when one is reopened while it fades', async () => {
  const heard: string[] = []
  subscribe(Topic.modalDialogBegin, () => heard.push('begin'))
  subscribe(Topic.modalDialogEnd, () => heard.push('end'))
  const one = dialog()
  await one.present(false)
  await one.hide()
  expect(heard).toEqual([])
  await one.present()
  void one.hide()
  await one.present()
  await one.hide()
  expect(heard).toEqual(['begin', 'end'])
})

test('a position function places the dialog as it says; afterwards it is kept inside the window', async () => {
  const one = dialog({ content: 'text' })
  await one.present(false, () => ({ x: innerWidth - 5, y: 40 }))
  one.resize()
  const box = one.domNode.getBoundingClientRect()
  expect(box.right).toBeLessThanOrEqual(innerWidth)
  expect(box.top).toBe(40)
})

test('a dialog whose content moves it while it is filled is still centred', async () => {
  class Filled extends Dialog {
    protected override onPresent(): void {
      this.reposition()
    }
  }
  const one = keep(new Filled({ duration: 20, content: 'text' }))
  await one.present(false, () => null)
  const { left, right } = one.domNode.getBoundingClientRect()
  expect(Math.abs(left + right - innerWidth)).toBeLessThan(2)
})

test('the focus goes in, stays in and comes back', async () => {
  const outside = keep(new Button({ label: 'Outside' })).placeAt(document.body)
  outside.focus()
  const content = document.createElement('div')
  content.innerHTML = '<input id="first"><input id="second">'
  const one = keep(new ConfirmDialog({ duration: 20, content }))
  await one.present()
  expect(document.activeElement?.id).toBe('first')
  outside.focus()
  expect(document.activeElement?.id).toBe('first')
  await userEvent.tab({ shift: true })
  await userEvent.tab({ shift: true })
  expect(document.activeElement).toBe(one.cancelButton.domNode)
  await one.hide()
  expect(document.activeElement).toBe(outside.domNode)
})

test('a dialog that fades away gives the keyboard back at once, and answers once', async () => {
  const outside = keep(new Button({ label: 'Outside' })).placeAt(document.body)
  outside.focus()
  let answers = 0
  const one = keep(new ConfirmDialog({ duration: 100 }))
  one.onExecute = () => answers++
  await one.present()
  one.okButton.domNode.click()
  expect(document.activeElement).toBe(outside.domNode)
  one.okButton.domNode.click()
  one.cancelButton.domNode.click()
  expect([answers, one.visible]).toEqual([1, true])
})

test('Enter in a field is OK, Escape is Cancel unless the dialog stays open', async () => {
  const answers: string[] = []
  const content = document.createElement('input')
  const one = keep(new ConfirmDialog({ duration: 20, content }))
  one.onExecute = () => answers.push('ok')
  one.onCancel = () => answers.push('cancel')
  await one.present()
  await userEvent.keyboard('{Enter}')
  await one.present()
  one.closable = false
  await userEvent.keyboard('{Escape}')
  expect([one.showing, answers]).toEqual([true, ['ok']])
  one.closable = true
  await userEvent.keyboard('{Escape}')
  expect([one.showing, answers]).toEqual([false, ['ok', 'cancel']])
})

test('a file dropped beside the targets is swallowed while a dialog is shown', async () => {
  const drop = () => {
    const event = new DragEvent('drop', { bubbles: true, cancelable: true })
    document.body.dispatchEvent(event)
    return event.defaultPrevented
  }
  const one = dialog()
  await one.present(false)
  expect(drop()).toBe(true)
  await one.hide()
  expect(drop()).toBe(false)
})

test('an error dialog has one button', async () => {
  const one = keep(new ErrorDialog({ duration: 20, title: 'Load', content: 'It failed.' }))
  await one.present()
  const buttons = [...one.domNode.querySelectorAll('button')].filter((button) => button.offsetParent !== null)
  expect(buttons.map((button) => button.textContent?.trim())).toEqual(['', 'Close'])
  await userEvent.click(buttons[1]!)
  expect(one.showing).toBe(false)
})
