/*
 * Adds style rules such as a host page may have, and checks by computed styles that the editor's
 * dialogs, tabs, drawing and start card keep their own look. Most of the rules are coarse ones for
 * whole kinds of elements. The added style elements are taken out before the expectation is
 * tested, so a failure doesn't carry them into the next test.
 */
import { render } from 'lit-html'
import { expect, test } from 'vitest'
import { openTestEditor } from '../editor/editor.testing'
import '../theme/kavri.css'
import { Tabs, Widget } from '../ui'
import { flyoutButton } from '../ui/markup'
import { ExportImageOptionsDialog } from './export'
import { PrintOptionsDialog } from './print'

/**
 * The values are loud on purpose: one that gets through to an element of a dialog changes its line
 * in `lookOf`.
 */
const HOST_STYLES = `
  * { box-sizing: border-box }
  body { color: purple; font: 18px/2 Georgia; letter-spacing: 1px; text-align: center }
  h3, p, label, legend, small, span { color: red; font: 700 20px/2 Georgia; margin: 8px; text-transform: uppercase }
  div, td { line-height: 3 }
  ul, li, td, fieldset { background: pink; border: 2px solid red; padding: 20px }
  legend { float: left }
  a { color: lime }
  button, input, select { background: yellow; border-radius: 9px; font: 20px Georgia; height: 50px; margin: 4px }
  input[type=text] { padding: 12px 20px; margin: 8px 0; border: 1px solid #ccc }`

const LOOK = [
  'color',
  'background',
  'border',
  'box-sizing',
  'float',
  'font',
  'letter-spacing',
  'margin',
  'padding',
]

/** What each element of the dialog looks like. */
const lookOf = (dialog: HTMLElement) =>
  Array.from(dialog.querySelectorAll('*'), (element) => {
    // One line for each element, its name first, so that a failed comparison shows which element
    // changed and how. The line height is covered by `font`.
    const style = getComputedStyle(element)
    return [element.localName, ...LOOK.map((name) => style.getPropertyValue(name))].join('; ')
  })

test.each([
  ['print', PrintOptionsDialog],
  ['export', ExportImageOptionsDialog],
])("the %s dialog doesn't take the host page's styles", (_, Dialog) => {
  const dialog = new Dialog()
  const styles = document.createElement('style')
  const before = lookOf(dialog.domNode)
  styles.textContent = HOST_STYLES
  // Host rules come first in the head, so at equal weight a later rule of the editor wins. What is
  // tested is whether an element is left without a rule of its own.
  document.head.prepend(styles)
  const after = lookOf(dialog.domNode)
  styles.remove()
  dialog.destroy()
  expect(after).toEqual(before)
})

test("the chosen one of the editor's tabs doesn't look like one of the host page", () => {
  const styles = document.createElement('style')
  // Two attribute selectors weigh as much as two classes, so a rule of the editor with a single
  // class would lose to this one.
  styles.textContent = '[role=tab][aria-selected=true] { background: red; color: white }'
  document.head.prepend(styles)
  const tabs = new Tabs()
  tabs.addPage(Object.assign(new Widget(), { title: 'Style' }))
  document.body.append(tabs.domNode)
  // Computed styles are live: the two values are taken out before the rule and the tabs are
  // removed.
  const { backgroundColor, color } = getComputedStyle(tabs.domNode.querySelector('[role=tab]')!)
  styles.remove()
  tabs.destroy()
  expect([backgroundColor, color]).toEqual(['rgba(0, 0, 0, 0)', 'rgb(51, 51, 51)'])
})

test("a rule of the host page for its pictures doesn't shrink the drawing", async () => {
  const styles = document.createElement('style')
  // Any style rule beats the `width` and `height` attributes of an svg, so these can't be what
  // holds the size. Here the rule is appended, and wins over earlier ones of equal weight.
  styles.textContent = 'svg { width: auto; height: auto }'
  document.head.append(styles)
  const { domNode } = await openTestEditor()
  const { width, height } = domNode.querySelector('svg')!.getBoundingClientRect()
  styles.remove()
  expect([width, height]).toEqual([domNode.clientWidth, domNode.clientHeight])
})

test("a button on the start card doesn't take the host page's colour for links", () => {
  // The first selector matches links without an address or class, and weighs two attributes and an
  // element. The link has to stay white against it.
  document.body.innerHTML =
    '<style>a:not([href]):not([class]), a:hover { color: inherit }</style><div class="kavriEditor"></div>'
  render(
    flyoutButton('start', 'Start', () => {}),
    document.querySelector<HTMLElement>('.kavriEditor')!,
  )
  expect(getComputedStyle(document.querySelector('#start a')!).color).toBe('rgb(255, 255, 255)')
  document.body.innerHTML = ''
})
