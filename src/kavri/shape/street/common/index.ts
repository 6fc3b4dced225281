import { StreetAreas } from './areas'

/** What streets and street transitions have in common. */
export abstract class StreetCommon extends StreetAreas {}
