import { html } from 'lit-html'
import { i18n } from '../../utility/i18n'
import { checkBox } from './controls'
import { defaults } from './options'
import type { Pane, PaneContext } from './pane'
import { labelOf, type SymbolTable, symbolCollectionTable, symbolRegionTable } from './symbolTables'

type ListKey = 'excludedSymbolCollections' | 'excludedSymbolRegions'

/** In the order of the table. */
const excludedByDefault = (table: SymbolTable, key: ListKey) =>
  Object.keys(table).filter((id) => defaults.userSettings[key]!.includes(id))

/** Settings without a list of collections get one as soon as the pane is shown, in the file too. */
export function completeSymbolCollections(context: PaneContext): void {
  if (context.options.userSettings.excludedSymbolCollections) return
  const excludedSymbolCollections = excludedByDefault(symbolCollectionTable, 'excludedSymbolCollections')
  const { user } = context.shell.stores
  context.updateUserSettings({ excludedSymbolCollections })
  user.set('userSettings', { ...(user.get('userSettings') as object), excludedSymbolCollections })
}

export function symbolCollectionPane(context: PaneContext): Pane {
  return {
    title: i18n('Symbol Collection Options'),
    description: i18n('Select symbol collections to show in the symbol manager.'),
    form: checkList(context, symbolCollectionTable, 'excludedSymbolCollections'),
  }
}

export function symbolRegionPane(context: PaneContext): Pane {
  return {
    title: i18n('Symbol Region Options'),
    description: i18n('Select symbol regions to show in the symbol manager.'),
    form: checkList(context, symbolRegionTable, 'excludedSymbolRegions'),
  }
}

/** What is checked is shown in the library; the settings keep what is not. */
function checkList(context: PaneContext, table: SymbolTable, key: ListKey) {
  const ids = Object.keys(table)
  const byDefault = excludedByDefault(table, key)
  const excluded = context.options.userSettings[key] ?? byDefault
  const exclude = (list: string[]) => context.updateUserSettings({ [key]: list })
  const box = (id: string) =>
    checkBox(labelOf(table[id]), !excluded.includes(id), (isShown) =>
      exclude(isShown ? excluded.filter((each) => each !== id) : [...excluded, id]),
    )
  const button = (label: string, list: string[]) =>
    html`<button type="button" @click=${() => exclude(list)}>${label}</button>`
  return html`<div class="symbols">
      <div class="list">${ids.map(box)}</div>
      <div class="commands">
        ${button(i18n('Select All'), [])} ${button(i18n('Select None'), ids)}
        ${button(i18n('Restore Defaults'), byDefault)}
      </div>
    </div>
    <p>${i18n('Note: This configuration is maintained for each user.')}</p>`
}
