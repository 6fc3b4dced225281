/*
 * Builds two drop-downs for the home strip: one with help topics and one for the touch or mouse
 * mode. Help entries only publish a topic and leave the showing to its subscribers. The mode
 * entries write to the shared configuration and then redraw their own icons.
 */
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { Topic } from '../../tenum'
import { type Channel, publish } from '../../topic'
import { isTouchMode, Menu, type MenuItemOptions } from '../../ui'
import type { ToggleDropDownButton } from '../../widget/ToggleDropDownButton'
import type { ToolbarEntries } from './entries'

const labels = nls.nlsToolbar

/**
 * The error log is offered only where localStorage exists, and the about entry is left out for the
 * product type nativeMobile.
 */
export function helpMenu(make: ToolbarEntries, productType?: string): ToggleDropDownButton {
  const item = (label: string, topic: Channel): MenuItemOptions => ({
    label,
    onClick: () => publish(topic),
  })
  return make.dropDown('kavri-toolbar-help-dropdown', 'help', labels.helpTopics, [
    item(labels.quickStartGuide, Topic.showQuickStart),
    item(labels.attributions, Topic.showAttributions),
    item(labels.helpHollet, Topic.showHelpHollet),
    ...('localStorage' in globalThis ? [item(labels.helpErrorlog, Topic.cmdShowErrorLog)] : []),
    ...(productType === 'nativeMobile' ? [] : [item(labels.about, Topic.showAboutBox)]),
  ])
}

/** Lets the user choose between small handles for a mouse and large ones for fingers. */
export function touchMenu(make: ToolbarEntries): ToggleDropDownButton {
  const iconOf = (touch: boolean) => {
    const active = isTouchMode() === touch ? ' kavriTouchModeIconActive' : ''
    return `kavriTouchModeIcon kavriTouchModeIcon-${touch ? 'Touch' : 'Mouse'}${active}`
  }
  // The mode is set first because iconOf asks for the current mode. Index 1 is the touch entry, so
  // the order of the two items below matters. The menu is declared later, which works because this
  // runs only on a click.
  const choose = (touch: boolean) => () => {
    kavri.config.touchMode = touch
    for (const [index, item] of menu.items.entries()) item.iconClass = iconOf(index === 1)
  }
  const menu = new Menu({
    label: labels.touchMouseMode,
    items: [
      {
        label: labels.mouse,
        description: labels.mouseMode,
        iconClass: iconOf(false),
        onClick: choose(false),
      },
      {
        id: 'kvr-touchmode-touch',
        label: labels.touch,
        description: labels.touchMode,
        iconClass: iconOf(true),
        onClick: choose(true),
      },
    ],
  })
  return make.dropDown('kavri-toolbar-touch-mode-dropdown', 'touchMode', labels.touchMouseMode, menu)
}
