/*
 * Turns the menu definitions a host passes in into a drop-down button. The whole tree is checked
 * before any of it is converted, so an error thrown for a bad entry leaves no half-built menus
 * behind. Both passes recurse through nested menuItems.
 */
import { nls } from '../../nls'
import { Menu, type MenuEntry, type MenuItemOptions } from '../../ui'
import { createError } from '../../utility/Utility'
import { ToggleDropDownButton } from '../../widget/ToggleDropDownButton'

/** What a host gives for an entry; anything else that menu items know may stand beside it. */
export interface HostMenuItem extends Omit<MenuItemOptions, 'checked' | 'menuItems'> {
  checked?: unknown
  menuItems?: HostMenuItem[]
}

const isFunction = (value: unknown) => typeof value === 'function'
const hasItems = (menuItems: unknown): menuItems is HostMenuItem[] =>
  Array.isArray(menuItems) && menuItems.length > 0

/**
 * A null entry is read as an empty object, so it fails with error 1230 like any other bad entry.
 * An entry with a label and menuItems: [] but no handler fails too.
 */
function check(item: HostMenuItem): void {
  const { label, onClick, onChange, menuItems } = item ?? {}
  const named = typeof label === 'string' && label !== ''
  if (!named || !(isFunction(onClick) || isFunction(onChange) || hasItems(menuItems)))
    throw createError(nls.errorMessages.invalidMenuItemDefinition1230, 1230)
  if (hasItems(menuItems)) menuItems.forEach(check)
}

function toEntry(item: HostMenuItem): MenuEntry {
  const { menuItems, checked, ...options } = item
  if (hasItems(menuItems)) {
    const items = menuItems.map(toEntry)
    return {
      ...options,
      menuItems: new Menu({ items, label: options.label, className: 'kvr-file-dropdown-submenu' }),
    }
  }
  // The key's presence decides: { checked: undefined } gives checked: false, while an entry
  // without the key gets none.
  return Object.hasOwn(item, 'checked') ? { ...options, checked: Boolean(checked) } : options
}

/** The button with the host's own menu. Nothing is made when a definition is wrong. */
export function createHostMenu(menuItems: HostMenuItem[]): ToggleDropDownButton {
  if (!hasItems(menuItems)) throw createError(nls.errorMessages.invalidMenuDefinition1220, 1220)
  menuItems.forEach(check)
  return new ToggleDropDownButton({
    label: nls.core.actions,
    showLabel: false,
    tooltip: nls.core.actions,
    iconClass: 'kavriEditorIcon-editorAction',
    dropDown: menuItems.map(toEntry),
  })
}
