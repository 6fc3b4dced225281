/*
 * Joins the parts of the symbol library: a layer and a folder tree for each library file, one
 * search box and one list of thumbnails. Topics from the editor and the trees select a layer or
 * folder, and showContent then fills the thumbnails with either the search matches or the open
 * folder. Host data comes in through the setters, which check it, store it in a record object
 * shared with the layers, and refresh them. Files are loaded at startup and again when the user's
 * exclusions change.
 */
import { kavri } from '../../kavri'
import { nls, pageLocale } from '../../nls'
import { layerName, Topic } from '../../tenum'
import { publish, Subscriptions } from '../../topic'
import { dragManager, Widget } from '../../ui'
import { UserSettings } from '../../utility/UserSettings'
import { Avatar } from './Avatar'
import { FAVORITES, withCaseFolders, withStreetLabels } from './hostFolders'
import {
  type CaseData,
  type Favorite,
  type GivenVehicles,
  type HostRecords,
  type IncidentVehicles,
  normalizeCaseData,
  normalizeVehicleData,
  readFavorites,
} from './hostRecords'
import { contentOf, type Exclusions, type Item } from './items'
import { type LayerEntry, LibraryLayer } from './LibraryLayer'
import { SearchBox } from './SearchBox'
import { SymbolInfoDialog } from './SymbolInfoDialog'
import { searchLibrary } from './search'
import { indexOf } from './searchIndex'
import { type ItemActions, ThumbnailList } from './ThumbnailList'

const text = nls.nlsSymbolManager

/**
 * The order is that in which the layers and their trees are placed. Only the first and third
 * entries mix in data from the host.
 */
const LAYERS: readonly LayerEntry[] = [
  { name: layerName.base, label: text.streetsLayer, file: 'Streets.txt', withHostFolders: withStreetLabels },
  { name: layerName.structures, label: text.structuresLayer, file: 'Structures.txt' },
  {
    name: layerName.symbols,
    label: text.symbolsLayer,
    file: 'Symbols.txt',
    startsClosed: true,
    withHostFolders: withCaseFolders,
  },
  {
    name: layerName.measurement,
    label: text.measurementLayer,
    file: 'Field_Measurements.txt',
    isUnfiltered: true,
  },
]

/**
 * The symbol library: it chooses the active layer and offers what can be placed on it. It never changes
 * the diagram itself. Made before the drawing starts.
 */
export class SymbolManager extends Widget implements ItemActions {
  /**
   * Every layer gets this same object, so it must be changed in place and never replaced. It has
   * to stand before the layers, since fields are initialized in order.
   */
  private readonly records: HostRecords = { caseData: normalizeCaseData({}), favorites: [] }
  private readonly layers = LAYERS.map((entry) => this.own(new LibraryLayer(entry, this.records)))
  private readonly trees = this.own(new Widget({ id: 'kavri-tree-container' }))
  private readonly thumbnails = this.own(new ThumbnailList(this))
  /**
   * The second callback brings the trees back and leaves the thumbnails empty.
   */
  private readonly search = this.own(
    new SearchBox(
      () => this.onSearch(),
      () => this.showFolder(undefined),
    ),
  )
  private selectedLayer: LibraryLayer | undefined
  /**
   * The exclusions of the last load. Undefined at first, so the first refresh always loads.
   */
  private excluded: Exclusions | undefined
  private infoDialog: SymbolInfoDialog | undefined

  constructor() {
    super({ className: 'kavri-symbol-manager' })
    for (const part of [...this.layers, this.search, this.trees, this.thumbnails]) part.placeAt(this)
    // The trees share one container, so a search can hide them all at once.
    for (const { tree } of this.layers) tree.placeAt(this.trees)
    this.followEditor()
    this.takeKeys()
    // The index for a search takes a moment, which passes while the user types.
    this.listen(this.search.domNode, 'focusin', () =>
      setTimeout(() => indexOf(this.searchedItems, pageLocale)),
    )
    // The drag manager is shared with the rest of the editor, so its former maker is kept and put
    // back when this widget is removed.
    const { makeAvatar } = dragManager
    dragManager.makeAvatar = (drag) => new Avatar(drag)
    this.own({ remove: () => (dragManager.makeAvatar = makeAvatar) })
  }

  override startup(): void {
    this.refreshSymbolTree()
  }

  private followEditor(): void {
    const on = this.own(new Subscriptions())
    // This only asks for the layer. The library itself switches when layerChanged comes.
    on.subscribe(Topic.setDefaultLayer, (name) => kavri.diagramManager.setActiveLayer(name))
    on.subscribe(Topic.layerChanged, (name) => this.changeLayer(name))
    on.subscribe(Topic.userSettingsChange, () => this.refreshSymbolTree())
    on.subscribe(Topic.cmdShowLayer, (name) => this.showLayer(name))
    on.subscribe(Topic.cmdHideLayer, (name) => this.hideLayer(name))
    on.subscribe(Topic.showSymbols, (folder) => this.chooseFolder(folder))
    // Forgets the folder but leaves the thumbnails alone; a tree that is toggled publishes
    // emptySymbols first to clear them.
    on.subscribe(Topic.clearSelectedLayerNode, () => this.chooseFolder(undefined))
    on.subscribe(Topic.emptySymbols, () => this.thumbnails.show([]))
    on.subscribe(Topic.resizeSymbolManager, (thumbnailsShown) => this.resizeElements(thumbnailsShown))
    on.subscribe(Topic.clearSearchBox, () => this.showsSymbols && this.search.clear())
    on.subscribe(Topic.shapeDragTerminated, () => this.thumbnails.clearSelected())
    this.own(dragManager.cancelled.add(() => this.thumbnails.clearSelected()))
  }

  /** After a click anywhere in the library the editor's shortcuts go on working. */
  private takeKeys(): void {
    // Lets the element take the focus from a click without becoming a stop for the Tab key.
    this.domNode.tabIndex = -1
    this.listen<KeyboardEvent>(this.domNode, 'keypress', (event) => {
      const { key, target } = event
      if (![' ', 'Enter'].includes(key) || !(target instanceof HTMLElement)) return
      if (!target.matches('button, [role=button]')) return
      // Keeps the key from handlers further up, which might take it for a shortcut.
      event.stopPropagation()
      // The browser clicks a real button by itself; a click from here would be a second one.
      if (target instanceof HTMLButtonElement) return
      // Without this the space bar would also scroll the page. The click then bubbles, as from a
      // tree's label to the list item that handles it.
      event.preventDefault()
      target.click()
    })
  }

  // ── Layers and their folders.

  showLayer(name: unknown): void {
    this.layerNamed(name)?.showButton(true)
  }

  hideLayer(name: unknown): void {
    this.layerNamed(name)?.showButton(false)
  }

  private layerNamed(name: unknown): LibraryLayer | undefined {
    return this.layers.find(({ entry }) => entry.name === name)
  }

  private get showsSymbols(): boolean {
    return this.selectedLayer?.entry.name === layerName.symbols
  }

  /**
   * A query may remain in the box while another layer is active, so the layer is tested as well.
   */
  private get showsSearch(): boolean {
    return this.showsSymbols && this.search.searchInProgress
  }

  private changeLayer(name: string): void {
    const chosen = this.layerNamed(name)
    // A repeated message for the same layer must not reset what is shown. Unknown names are
    // ignored.
    if (!chosen || chosen === this.selectedLayer) return
    // Set first, because showsSymbols and showContent below read it.
    this.selectedLayer = chosen
    for (const layer of this.layers) layer.selected = layer === chosen
    this.search.visible = this.showsSymbols
    this.showContent()
  }

  /** Loads the files, unless the user's choice of regions and collections is what it was. */
  refreshSymbolTree(): void {
    // The lists are copied because sort works in place and would reorder the setting itself.
    // Sorting makes the order irrelevant: US, GB and GB, US count as the same choice and load
    // nothing.
    const excluded: Exclusions = {
      collections: [...(UserSettings.getSetting('excludedSymbolCollections') ?? [])].sort(),
      regions: [...(UserSettings.getSetting('excludedSymbolRegions') ?? [])].sort(),
    }
    if (JSON.stringify(excluded) === JSON.stringify(this.excluded)) return
    this.excluded = excluded
    // The layers load independently of each other. Only the selected one redraws the content, and
    // only if its load reports something new.
    for (const layer of this.layers)
      void layer.load(excluded).then((isNew) => isNew && layer === this.selectedLayer && this.showContent())
  }

  /** The style sheet shares out the height: thumbnails keep some of it, when there are any to show. */
  resizeElements(thumbnailsShown = true): void {
    this.thumbnails.domNode.classList.toggle('kavri-thumbs-unused', !thumbnailsShown)
  }

  /**
   * Without a folder only the remembered id is cleared, and the thumbnails stay.
   */
  private chooseFolder(folder: Item | undefined): void {
    if (!this.selectedLayer) return
    this.selectedLayer.selectedNode = folder?.id
    if (folder) this.showFolder(folder)
  }

  private showContent(): void {
    if (this.showsSearch) this.showMatches()
    else this.showFolder(this.selectedLayer?.openFolder())
  }

  private showFolder(folder: Item | undefined): void {
    this.trees.visible = true
    this.resizeElements(!!folder)
    this.thumbnails.show(folder ? contentOf(folder) : [])
  }

  private get searchedItems(): readonly Item[] {
    return this.selectedLayer?.items ?? []
  }

  private onSearch(): void {
    if (this.showsSymbols) this.showContent()
  }

  private showMatches(): void {
    const { currentQuery } = this.search
    const items = searchLibrary(this.searchedItems, currentQuery).map(({ item }) => item)
    // An empty query asks the user to type something; any other query without matches gets the
    // message for that.
    const whyNone = currentQuery ? text.invalidMessage : text.enterSearchMsg
    this.trees.visible = false
    this.thumbnails.show(items, items.length ? '' : whyNone)
  }

  // ── What the host knows of the case and of its user.

  get caseData(): CaseData {
    return this.records.caseData
  }
  /**
   * The check runs before anything is stored, so a record that is refused leaves the earlier one
   * in force. The same holds for preferences.
   */
  set caseData(record: unknown) {
    this.take({ caseData: normalizeCaseData(record) })
  }

  /**
   * A copy, so changes to the returned object don't reach the records.
   */
  get vehicleData(): IncidentVehicles | undefined {
    return structuredClone(this.records.vehicleData)
  }
  set vehicleData(record: GivenVehicles | undefined) {
    this.take({ vehicleData: normalizeVehicleData(record) })
  }

  get requiredSymbols(): unknown {
    return this.records.requiredSymbols
  }
  set requiredSymbols(requiredSymbols: unknown) {
    this.take({ requiredSymbols })
  }

  get preferences(): { favorites: Favorite[] } {
    return { favorites: this.records.favorites }
  }
  set preferences(record: unknown) {
    this.take({ favorites: readFavorites(record) })
  }

  /**
   * The records must be changed before the layers refresh, and the layers must be refreshed before
   * the content is shown, since it is taken from their items.
   */
  private take(change: Partial<HostRecords>, showsAnew = true): void {
    Object.assign(this.records, change)
    for (const layer of this.layers) layer.refresh()
    if (showsAnew) this.showContent()
  }

  // ── The menu of a thumbnail.

  isFavorite({ filename }: Item): boolean {
    return this.records.favorites.some(({ id }) => id === filename)
  }

  /**
   * Things that carry vehicle data can't be favorites. A name is required because readFavorites
   * refuses an entry without one.
   */
  mayBeFavorite({ data, name }: Item): boolean {
    return this.showsSymbols && !data && !!name
  }

  addFavorite({ filename = '', name, type = 'symbol' }: Item): void {
    this.changeFavorites([...this.records.favorites, { id: filename, name, type, filename }])
  }

  removeFavorite({ filename }: Item): void {
    // Only the first match is removed, by identity. If there is none, the list keeps its content.
    const removed = this.records.favorites.find(({ id }) => id === filename)
    this.changeFavorites(this.records.favorites.filter((favorite) => favorite !== removed))
  }

  private changeFavorites(favorites: Favorite[]): void {
    // The thumbnails are built anew only while the favorites folder itself is on view; elsewhere
    // renewing the marks is enough.
    this.take({ favorites }, this.selectedLayer?.selectedNode === FAVORITES && !this.showsSearch)
    this.thumbnails.markFavorites()
    // Subscribers get their own copy. The preferences setter publishes nothing, so a host's own
    // change isn't echoed back to it.
    publish(Topic.favoritesChange, structuredClone(favorites))
  }

  showSymbolInfo(item: Item): void {
    // Made on first use and then kept for later items.
    this.infoDialog ??= this.own(new SymbolInfoDialog())
    // Only own keys count, so a file named like an inherited property, such as "toString", isn't
    // found by mistake.
    this.infoDialog.show(item, Object.hasOwn(kavri.diagramManager.symbolRings, item.filename ?? ''))
  }
}
