import { kavri } from '../../engine'

/** Device pixels as inches at the current zoom. */
export const px = (pixels: number) => pixels * kavri.diagramManager.getUserUnitsPerPixel()
