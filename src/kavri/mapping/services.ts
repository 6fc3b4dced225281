import type { SchemeOptions } from './configuration'

/** What stands for a service in the lists that the user chooses from. */
export interface ServiceSelection {
  /** Its index. */
  value: number
  label: string | undefined
  data: { selected: boolean; hasConfigDialog: boolean }
}

/** What a diagram keeps of how its map looks. */
export interface MapConfiguration {
  type?: string
  /** "png" or "jpeg". */
  format?: string
}

/** Offsets go east and north, from the middle that was asked for to that of the picture. */
export type OnMapImage = (
  dataURL: string,
  widthPx: number,
  heightPx: number,
  offsetXPx: number,
  offsetYPx: number,
  screenPxPerImagePx: number,
  attribution?: string,
) => void

export type MapRequest = [
  latitude: number,
  longitude: number,
  widthMeters: number,
  heightMeters: number,
  metersPerPixel: number,
  onImage: OnMapImage,
  onError: (error: Error) => void,
]

/**
 * A source of maps, places or shapes. Its class is a scheme, whose settings lie on the prototype, so that
 * the options of each service can replace them: fields of schemes are only declared.
 */
export class Service {
  declare readonly _schemeId: string
  declare attributionText?: string
  private readonly _options: string | undefined
  private _displayName: string | undefined

  constructor(options?: SchemeOptions) {
    Object.assign(this, options)
    this._options = JSON.stringify(options)
  }

  destroy(): void {}

  isEqual(other: Service | null | undefined): boolean {
    return (
      other?.getSchemeId() === this.getSchemeId() &&
      (other.getServiceId() ?? null) === (this.getServiceId() ?? null) &&
      other._getOptions() === this._getOptions()
    )
  }

  _getOptions(): string | undefined {
    return this._options
  }

  configure(): void {}

  hasConfigDialog(): boolean {
    return false
  }

  getAttributionText(): string | undefined {
    return this.attributionText
  }

  setConfiguration(_configuration?: MapConfiguration): void {}

  getConfiguration(): MapConfiguration | undefined {
    return undefined
  }

  getSchemeId(): string {
    return this._schemeId
  }

  /** Tells the services of one scheme apart. Diagrams keep it. */
  getServiceId(): string | null {
    return null
  }

  getLabel(): string | undefined {
    return undefined
  }

  setDisplayName(name: string | undefined): void {
    this._displayName = name
  }

  getDisplayName(): string | undefined {
    return this._displayName || this.getLabel()
  }
}

export interface MapService extends Service {
  updateMap(...request: MapRequest): void
}
