import { format } from '../nls/format'
import type { SchemeOptions } from './configuration'
import type { Service, ServiceSelection } from './services'

export type Scheme<Kind extends Service> = new (options?: SchemeOptions) => Kind

/** Settings and operations that a scheme has in place of those of its base, or besides them. */
export type SchemeProperties<Base> = Partial<Base> & ThisType<Base>

/** A scheme's properties, alone or after its base class. */
export type Declaration<Kind extends Service> =
  [properties: object] | [bases: readonly [Scheme<Kind>], properties: object]

export interface RegistryOptions<Kind extends Service> {
  base: Scheme<Kind>
  /** The index that is current before anybody has chosen. */
  firstIndex: number
  /** Messages; `{id}` stands for the id of a scheme. */
  texts: { duplicate: string; unknown: string; noSuchService: string }
  /** A service without a display name counts as changed each time that it is configured. */
  retellsUnnamed?: boolean
  onListChange(): void
}

export const NONE = -1

/** The schemes of one kind, the services that were made from them, and which of these is in use. */
export class ServiceRegistry<Kind extends Service> {
  /** In the order of their first creation. */
  readonly services: Kind[] = []
  currentIndex: number
  private readonly schemes = new Map<string, Scheme<Kind>>()

  constructor(private readonly options: RegistryOptions<Kind>) {
    this.currentIndex = options.firstIndex
  }

  get current(): Kind | undefined {
    return this.services[this.currentIndex]
  }

  declare(id: string, ...declaration: Declaration<Kind>): Scheme<Kind> {
    if (this.schemes.has(id)) throw new Error(format(this.options.texts.duplicate, { id }))
    const [[base], properties] =
      declaration.length === 2 ? declaration : [[this.options.base], declaration[0]]
    const Declared = class extends (base as Scheme<Service>) {}
    Object.assign(Declared.prototype, properties, { _schemeId: id })
    this.schemes.set(id, Declared as Scheme<Kind>)
    return Declared as Scheme<Kind>
  }

  find(schemeId: string | undefined, serviceId: string | null | undefined): Kind | undefined {
    return this.services.find(
      (service) =>
        service.getSchemeId() === schemeId && (service.getServiceId() ?? null) === (serviceId ?? null),
    )
  }

  /** Answers the listed service: one that is there already stays, unless its options are others. */
  create(schemeId: string | undefined, displayName: string | undefined, options?: SchemeOptions): Kind {
    const Declared = this.schemes.get(schemeId ?? '')
    if (!Declared) throw new Error(format(this.options.texts.unknown, { id: String(schemeId) }))
    const made = new Declared(options)
    const listed = this.find(schemeId, made.getServiceId())
    const service = listed?.isEqual(made) ? listed : made
    const name = this.options.retellsUnnamed ? displayName : displayName || made.getLabel()
    if (service === listed && listed.getDisplayName() === name) return listed
    service.setDisplayName(displayName)
    if (service !== listed) listed?.destroy()
    this.services[listed ? this.services.indexOf(listed) : this.services.length] = service
    this.options.onListChange()
    return service
  }

  /** `onRemoved` hears the index that the service had, before the change is told. */
  remove(service: Kind | undefined, onRemoved: (index: number) => void): boolean {
    const index = service ? this.services.indexOf(service) : NONE
    if (index === NONE) return false
    this.services.splice(index, 1)[0].destroy()
    onRemoved(index)
    this.options.onListChange()
    return true
  }

  /** The services that are not among these. */
  allBut(kept: readonly Kind[]): Kind[] {
    return this.services.filter((service) => !kept.some((other) => other.isEqual(service)))
  }

  /** A service that isn't listed stands for none. */
  select(choice: number | Service, mayBeNone = true): void {
    const index = typeof choice === 'object' ? this.services.indexOf(choice as Kind) : Number(choice)
    if (index === NONE ? !mayBeNone : !this.services[index]) throw new Error(this.options.texts.noSuchService)
    this.currentIndex = index
  }

  getSelections(): ServiceSelection[] {
    return this.services.map((service, value) => ({
      value,
      label: service.getDisplayName(),
      data: { selected: value === this.currentIndex, hasConfigDialog: service.hasConfigDialog() },
    }))
  }

  /** The schemes stay. */
  clear(): void {
    for (const service of this.services.splice(0)) service.destroy()
    this.currentIndex = this.options.firstIndex
  }
}

/** What is to be told about a registry: at once, or collected and told once each, in their order. */
export class Notices<Name extends string> {
  private isOpen = false
  private readonly due = new Set<Name>()

  constructor(private readonly tellers: Readonly<Record<Name, () => void>>) {
    this.reset()
  }

  /** Everything is due, and waits. */
  reset(): void {
    this.isOpen = false
    for (const name of Object.keys(this.tellers)) this.due.add(name as Name)
  }

  isDue(name: Name): boolean {
    return this.due.has(name)
  }

  tell(name: Name): void {
    if (this.isOpen) this.tellers[name]()
    else this.due.add(name)
  }

  open(): void {
    this.isOpen = true
    for (const name of Object.keys(this.tellers) as Name[]) if (this.due.delete(name)) this.tellers[name]()
  }

  /** Also when the change fails halfway. */
  tellAfter(change: () => void): void {
    this.isOpen = false
    try {
      change()
    } finally {
      this.open()
    }
  }
}
