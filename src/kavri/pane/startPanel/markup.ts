/*
 * Turns a plain view object into the lit-html markup of the start panel: a card with flyouts, and
 * a row of icon buttons beside it. State comes in through `PanelView`, and presses go out through
 * `act`, which gives a handler for an action's name. Nothing is kept between calls, so a change
 * shows after `panelMarkup` is called and rendered again. Elements that don't apply are hidden by
 * style instead of being left out.
 */
import { html, type TemplateResult } from 'lit-html'
import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import { id } from '../../tenum'
import { displayIf, flyoutButton, pressable } from '../../ui/markup'

const { core } = nls

/**
 * The keys are the names used in `PanelView.flyout`, the values the element ids. A new key also
 * needs an entry in `contents` below, or the `Record<Flyout, …>` there no longer compiles.
 */
export const FLYOUT_IDS = {
  start: 'kavri-start-blank',
  step1: 'kavri-autodraw-flyout-step-1',
  step2: 'kavri-autodraw-flyout-step-2',
  sources: 'kavri-autodraw-flyout-config',
  map: 'kavri-autodraw-flyout-map-config',
  templates: 'kavri-autodraw-flyout-template-manager',
}
export type Flyout = keyof typeof FLYOUT_IDS

export type PanelActions = Record<
  | 'startWithAutoDraw'
  | 'startWithTemplate'
  | 'startWithMap'
  | 'startOver'
  | 'autoDraw'
  | 'autoDrawNow'
  | 'configureMaps'
  | 'configureAutoDraw'
  | 'deleteShapes'
  | 'collapse'
  | 'expand',
  () => void
>

/**
 * Called while the markup is being built, so it must hand back a handler and not run the action
 * itself.
 */
type Act = (name: keyof PanelActions) => () => void

export interface PanelView {
  /**
   * `undefined` hides every flyout, since no name matches it.
   */
  flyout: Flyout | undefined
  isCardShown: boolean
  isCollapsed: boolean
  canStartOver: boolean
  canDelete: boolean
  /**
   * Starting with a map needs this alone; starting with Auto Draw needs `canAutoDraw` too.
   */
  canGetMap: boolean
  canAutoDraw: boolean
  canChooseSource: boolean
  /** What the diagram's location is called. */
  place: string | undefined
  /**
   * Live elements, not templates. A DOM node has one parent, so each of the three may stand in one
   * flyout only.
   */
  search: HTMLElement
  mapChoice: HTMLElement
  sourceChoice: HTMLElement
}

const title = (text: string) => html`<div class="kavri-autodraw-title" title=${text}>${text}</div>`
const subtitle = (text: string) => html`<div class="kavri-autodraw-title-2">${text}</div>`
const paragraph = (text: string) => html`<div class="flyout-txt-block">${text}</div>`

function iconButton(
  buttonId: string,
  className: string,
  label: string,
  onClick: () => void,
  isShown: boolean,
) {
  // The button has no text of its own, so `label` is both its tooltip and its accessible name.
  // `type="button"` keeps a press from submitting a form around it.
  return html`<button
    type="button"
    form=""
    id=${buttonId}
    class=${className}
    title=${label}
    aria-label=${label}
    style=${displayIf(isShown)}
    @click=${onClick}
  ></button>`
}

/** Every element is always there: hosts and style sheets know them by their ids. */
export function panelMarkup(view: PanelView, act: Act): TemplateResult {
  // Read anew at each call, so a changed setting counts from the next rendering on.
  const { enableMaps, readOnlyMode } = kavri.config
  // The name picks the id, the label and the action together: 'collapse' gives
  // `kavri-flyout-collapse` and `core.collapsePanel`.
  const toggle = (name: 'collapse' | 'expand', isShown: boolean) =>
    iconButton(`kavri-flyout-${name}`, 'kavri-flyout-toggle', core[`${name}Panel`], act(name), isShown)
  const control = (buttonId: string, label: string, action: keyof PanelActions, isShown: boolean) =>
    iconButton(buttonId, 'kavri-autodraw-btn', label, act(action), isShown)
  // Collapsing hides the inner container but not the card, or the button that expands it again
  // would vanish too. The controls stand outside the card and stay when it goes.
  return html`<div id="kavri-autodraw-flyouts" style=${displayIf(view.isCardShown)}>
      ${toggle('collapse', !view.isCollapsed)} ${toggle('expand', view.isCollapsed)}
      <div id="kavri-autodraw-flyout-container" style=${displayIf(!view.isCollapsed)}>${flyouts(view, act)}</div>
    </div>
    <div id=${id.autoDrawControls} style=${displayIf(enableMaps === true && !readOnlyMode)}>
      ${control(id.autoDrawNowBtn, core.autoDrawNow, 'autoDrawNow', view.canAutoDraw)}
      ${control('kavri-autodraw-map-configure', core.configureMaps, 'configureMaps', true)}
      ${control('kavri-autodraw-configure', core.configureAutoDraw, 'configureAutoDraw', view.canChooseSource)}
      ${control('kavri-autodraw-delete', core.deleteAutoDrawShapes, 'deleteShapes', view.canDelete)}
    </div>`
}

function flyouts(view: PanelView, act: Act): TemplateResult[] {
  const place = view.place === undefined ? '' : format(core.location, { location: view.place })
  const startOver = pressable(act('startOver'))
  const home = html`<div class="kavri-autodraw-go-home" style=${displayIf(view.canStartOver)} @click=${startOver}>
    <a role="button" tabindex="0" title=${core.startANewDiagram} aria-label=${core.startANewDiagram} @keydown=${startOver}></a>
  </div>`
  // `home` can be used in several flyouts because it is a template, from which lit makes separate
  // elements for each place.
  const contents: Record<Flyout, unknown[]> = {
    start: [startPage(view, place, act)],
    step1: [
      home,
      title(`${core.autoDraw} - ${core.stepOne}`),
      subtitle(core.setDiagramLocation),
      view.search,
    ],
    step2: [
      home,
      title(`${core.autoDraw} - ${core.stepTwo}`),
      subtitle(place),
      paragraph(core.autoDrawStep2pt1),
      paragraph(core.autoDrawStep2pt2),
      flyoutButton(id.autoDrawStep2GoBtn, core.autoDraw, act('autoDraw')),
    ],
    sources: [home, view.sourceChoice],
    map: [home, view.mapChoice],
    templates: [home, title(core.selectATemplate), html`<div id="kavri-template-manager"></div>`],
  }
  return (Object.keys(contents) as Flyout[]).map(
    (name) =>
      html`<div id=${FLYOUT_IDS[name]} class="kavri-autodraw-flyout" style=${displayIf(name === view.flyout)}>
        ${contents[name]}
      </div>`,
  )
}

/** Only what can be done is offered. */
function startPage({ canGetMap, canAutoDraw }: PanelView, place: string, act: Act): TemplateResult {
  const { templateMode, readOnlyMode } = kavri.config
  const choice = (buttonId: string, label: string, action: keyof PanelActions, isPossible: boolean) =>
    flyoutButton(buttonId, label, act(action), isPossible && !readOnlyMode)
  // Template mode is asked first, so it decides the advice even if the editor is also read-only.
  const advice = templateMode ? core.startAddShapesToTemplate : readOnlyMode ? '' : core.startAddShapes
  return html`${title(core.startANewDiagram)}
    <div class="kavri-autodraw-button-grp">
      ${choice('kavri-autodraw-start', core.startWithAutoDraw, 'startWithAutoDraw', canGetMap && canAutoDraw)}
      ${choice('kavri-template-start', core.startTemplate, 'startWithTemplate', !templateMode)}
      ${choice('kavri-map-start', core.startMap, 'startWithMap', canGetMap)}
    </div>
    <div id="kavri-map-start-location" style=${displayIf(place !== '')}>${place}</div>
    <div id="kavri-start-message">${advice}</div>`
}
