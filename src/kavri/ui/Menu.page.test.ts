import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { DropDownButton, registry } from './index'

let button: DropDownButton
const chosen: string[] = []
const entry = (label: string) => ({ label, key: label, onClick: () => chosen.push(label) })

function show(): void {
  button = new DropDownButton({
    label: 'Edit',
    dropDown: [
      { ...entry('Cut'), id: 'the-cut' },
      entry('Copy'),
      'separator',
      { label: 'Align', menuItems: [entry('Left'), entry('Right')] },
      { label: 'Grid', key: 'grid', checked: false, onChange: (on) => chosen.push(`grid ${on}`) },
    ],
  }).placeAt(document.body)
}

afterEach(() => {
  button.destroy()
  chosen.length = 0
  document.documentElement.dir = ''
})

const openMenus = () => document.querySelectorAll('body > [role=menu]').length

test('entries are found and changed while the menu is closed', async () => {
  show()
  for (const item of registry.byKey('Copy')) item.disabled = true
  registry.byId('the-cut')!.disabled = true
  await userEvent.click(button.domNode)
  await userEvent.keyboard('{ArrowDown}')
  expect(document.activeElement?.textContent).toContain('Align')
  await userEvent.click(document.getElementById('the-cut')!, { force: true })
  expect([chosen, openMenus()]).toEqual([[], 1])
})

test.each([
  ['ltr', '{ArrowRight}'],
  ['rtl', '{ArrowLeft}'],
])('%s: a sub-menu opens with the arrow that points to it, and a choice closes all', async (dir, arrow) => {
  document.documentElement.dir = dir
  show()
  button.focus()
  await userEvent.keyboard(`{ArrowDown}a${arrow}`)
  expect(openMenus()).toBe(2)
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect([chosen, openMenus()]).toEqual([['Right'], 0])
  expect(document.activeElement).toBe(button.domNode)
})

test('a checked entry reports its new state, Escape closes one menu at a time, a press elsewhere all', async () => {
  show()
  await userEvent.click(button.domNode)
  await userEvent.click(registry.byKey('grid')[0]!.domNode)
  expect(chosen).toEqual(['grid true'])
  button.focus()
  await userEvent.keyboard('{ArrowDown}a{Enter}{Escape}')
  expect(openMenus()).toBe(1)
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  expect(openMenus()).toBe(0)
})
