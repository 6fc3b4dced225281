/*
 * Keeps the list of auto-draw sources and the mark of the one in use, both held by a
 * `ServiceRegistry`. A choice arrives as `Topic.cmdSetDataSource`, and changes of the list go out
 * through `notices` as `Topic.dataSourcesUpdate`. Schemes are declared first and sources are then
 * created from them, by single calls or from a whole configuration. `startup` and `destroy` frame
 * the use of the topics, while the instance itself lasts as long as the page.
 */
import { isAutoDrawConfiguration, type SchemeOptions } from '../mapping/configuration'
import { type Declaration, Notices, type Scheme, ServiceRegistry } from '../mapping/ServiceRegistry'
import type { Service, ServiceSelection } from '../mapping/services'
import { nls } from '../nls'
import { Topic } from '../tenum'
import { publish, Subscriptions } from '../topic'
import { _AutoDrawSchemeBase } from './_AutoDrawSchemeBase'
import { osmSource } from './osmSource'
import { vectorTileSource } from './vectorTileSource'

type DataSource = _AutoDrawSchemeBase

/** Knows the sources that streets and buildings can be drawn from, and which of them is in use. */
class AutoDraw {
  private readonly subscriptions = new Subscriptions()
  /**
   * The selections are read when the message is sent, not when the change is noted.
   */
  private readonly notices = new Notices({
    sources: () => publish(Topic.dataSourcesUpdate, this.getDataSourceSelections()),
  })
  private readonly sources: ServiceRegistry<DataSource> = new ServiceRegistry({
    base: _AutoDrawSchemeBase,
    firstIndex: 0,
    texts: {
      duplicate: nls.nlsGis.duplicateDataSourceScheme,
      unknown: nls.nlsGis.unknownDataSource,
      noSuchService: nls.nlsGis.unableToSetCurrentDataSource,
    },
    onListChange: () => this.notices.tell('sources'),
  })

  /**
   * The built-in schemes are declared on construction, so sources can be created from them without
   * a further declaration.
   */
  constructor() {
    this.declareDataSource('OSM', osmSource)
    this.declareDataSource('VectorTile', vectorTileSource)
  }

  startup(): void {
    this.subscriptions.subscribe(Topic.cmdSetDataSource, (index) => this.setCurrentDataSource(index))
    this.notices.open()
  }

  /** The schemes stay declared. */
  destroy(): void {
    this.subscriptions.remove()
    this.sources.clear()
    this.notices.reset()
  }

  /** Nothing removes every source. */
  setAutoDrawConfiguration(given: unknown): void {
    // Null and undefined become an empty configuration, which then passes through the same
    // validation and the same steps as a given one.
    const config = given ?? {}
    if (!isAutoDrawConfiguration(config)) throw new Error(nls.errorMessages.autodrawConfigValidationError)
    this.notices.tellAfter(() => {
      // Sources in the configuration are created first, then the ones it doesn't list are removed:
      // with A and B present and C configured, C is added before A and B go.
      const listed = (config.dataSources ?? []).map(({ schemeId, displayName, options }) =>
        this.createDataSource(schemeId, displayName, options),
      )
      for (const source of this.sources.allBut(listed))
        this.removeDataSource(source.getSchemeId(), source.getServiceId())
      // Falls back to the first source only if the list has changed and the mark points at none; a
      // valid choice is left alone.
      if (this.notices.isDue('sources') && !this.sources.current) this.setDefaultDataSource()
    })
  }

  declareDataSource(schemeId: string, ...declaration: Declaration<DataSource>): Scheme<DataSource> {
    return this.sources.declare(schemeId, ...declaration)
  }
  createDataSource(schemeId: string | undefined, displayName?: string, options?: SchemeOptions): DataSource {
    return this.sources.create(schemeId, displayName, options)
  }
  /** The mark of the current source stays on its position. */
  removeDataSource(schemeId: string, serviceId?: string | null): boolean {
    return this.sources.remove(this.sources.find(schemeId, serviceId), (index) => {
      // Removing the source in use moves the mark to the first position: with the mark on 2,
      // removing source 2 sets it to 0.
      if (index === this.sources.currentIndex) this.sources.currentIndex = 0
    })
  }
  getDataSourceSelections(): ServiceSelection[] {
    return this.sources.getSelections()
  }
  /**
   * Takes a position, as the command sends it, or the service itself.
   */
  setCurrentDataSource(choice: number | Service): void {
    this.sources.select(choice)
  }
  /** False when there is none. */
  setDefaultDataSource(): boolean {
    // The mark is set to 0 even for an empty list; the result then tells that no source stands
    // there.
    this.sources.currentIndex = 0
    return this.sources.current !== undefined
  }
  getCurrentDataSource(): DataSource | undefined {
    return this.sources.current
  }
}

export const autodraw = new AutoDraw()

declare module '../topic' {
  interface TopicValues {
    [Topic.cmdSetDataSource]: [index: number]
    [Topic.dataSourcesUpdate]: [selections: ServiceSelection[]]
  }
}
