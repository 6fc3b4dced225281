/*
 * Builds the parts of a toolbar: buttons, menus, words and separators, tied to the commands of one
 * editor. ToolbarEntries takes the label of a command from commands and gives back widgets or menu
 * options whose clicks execute it. The results are meant for fill, which places widgets and
 * appends plain elements in the order given.
 */
import { type CommandId, commandKey, commands } from '../../service/commands'
import { type Menu, type MenuEntry, type MenuItemOptions, ToggleButton, Widget } from '../../ui'
import { ToggleDropDownButton } from '../../widget/ToggleDropDownButton'
import { runForUser } from '../ShapePropertyDialog'
import { FileReaderButton } from './FileReaderButton'
import { ToolbarToggleButton } from './ToolbarToggleButton'

/** What the toolbar uses of the editor. */
export interface ToolbarEditor {
  on(eventName: string, handler: (...values: never[]) => void): unknown
  executeCommand(id: CommandId, ...values: unknown[]): void
  initializeCommandEnabledState(): void
}

export type Entry = Widget | HTMLElement

/** Puts the entries into a part of the toolbar, which owns them from then on. */
export function fill(owner: Widget, entries: Entry[]): void {
  for (const entry of entries)
    if (entry instanceof Widget) owner.own(entry).placeAt(owner)
    else owner.contentNode.append(entry)
}

const idOf = (key: string) => `kvr-tbar-${key}`

export const iconOf = (key: string) => `kavriEditorIcon kavriEditorIcon-${key}`

function span(className: string, text = ''): HTMLElement {
  return Object.assign(document.createElement('span'), { className, textContent: text })
}

/** Words in front of a button, which they press. */
export function text(label: string): HTMLElement {
  const element = span('kavriToolbarText', label)
  element.id = `kvr-tbar-txt-${label}`
  element.dataset['pressesNext'] = ''
  element.addEventListener('click', (event) => {
    // Looked up at each click, so the words press whatever follows them then. The button may be
    // the neighbour itself or its first child, as in ToolbarToggleButton; a disabled one isn't
    // matched.
    const { nextElementSibling: next } = element
    const button = [next, next?.firstElementChild].find((it) => it?.matches('button:enabled'))
    // The copy takes over the bubbling of the click, so listeners on elements around the button
    // hear it too.
    button?.dispatchEvent(new MouseEvent('click', event))
  })
  return element
}

export function separator(): HTMLElement {
  const element = span('kvr-tbar-separator')
  element.setAttribute('role', 'separator')
  return element
}

/** Makes the buttons and menus that run commands of an editor. */
export class ToolbarEntries {
  constructor(readonly editor: ToolbarEditor) {}

  run(id: CommandId, ...values: unknown[]): void {
    runForUser(id, () => this.editor.executeCommand(id, ...values))
  }

  button(id: CommandId, ...values: unknown[]): ToolbarToggleButton {
    const button = this.customButton(id, () => {
      this.run(id, ...values)
      // The click has pressed the button, but the command leaves nothing running, so it is
      // released again.
      button.checked = false
    })
    return button
  }

  /** Stays pressed while its tool draws; pressed again, it puts the tool away. */
  drawButton(id: CommandId): ToolbarToggleButton {
    // The state arrives already flipped: true starts the tool, false ends the drawing.
    return this.customButton(id, (checked) => this.editor.executeCommand(checked ? id : 'abortCurrentDraw'))
  }

  customButton(id: CommandId, onClick: (checked: boolean) => void): ToolbarToggleButton {
    const key = commandKey(id)
    // The id is built just as commandState looks it up, so enabling and running states reach this
    // button.
    return new ToolbarToggleButton({ id: idOf(key), key, label: commands[id].label ?? '', onClick })
  }

  toggle(id: CommandId): ToggleButton {
    const label = commands[id].label
    const onClick = () => {
      this.editor.executeCommand(id)
      button.checked = false
    }
    const button = new ToggleButton({
      id: idOf(id),
      label,
      showLabel: false,
      tooltip: label,
      iconClass: iconOf(id),
      onClick,
    })
    return button
  }

  file(key: string, label: string, accept: string, onFile: (file: File) => void): FileReaderButton {
    const onSelect = ({ target }: Event) => {
      const file = (target as HTMLInputElement).files?.[0]
      // Without a chosen file nothing happens; of several, only the first is used.
      if (file) onFile(file)
    }
    return new FileReaderButton({ id: idOf(key), key, label, accept, onSelect })
  }

  item(id: CommandId, more: Partial<MenuItemOptions> = {}): MenuItemOptions {
    // A key given in more also shapes the id and the icon, not just the key itself.
    const { key = commandKey(id) } = more
    return {
      id: idOf(key),
      key,
      className: 'kvr-tbar-menuItem',
      label: commands[id].label ?? '',
      iconClass: `kavriEditorIcon2 kavriEditorIcon-${key}`,
      // Stands before more, so a handler given there replaces the running of the command.
      onClick: () => this.run(id),
      ...more,
    }
  }

  dropDown(
    id: string,
    icon: string,
    label: string,
    dropDown: MenuEntry[] | Menu,
    showLabel = false,
  ): ToggleDropDownButton {
    // The tooltip is left empty when the label is visible. An empty icon name gives no icon class
    // at all.
    return new ToggleDropDownButton({
      id,
      label,
      showLabel,
      tooltip: showLabel ? '' : label,
      iconClass: icon && iconOf(icon),
      dropDown,
    })
  }

  subMenu(id: string, icon: string, label: string, menuItems: MenuEntry[]): MenuItemOptions {
    return { id, label, iconClass: iconOf(icon), menuItems }
  }
}
