import { Namespace, svgAttr } from '../../../tenum'
import { GeomRect } from '../../../utility/GeomRect'
import { hashCode } from '../../../utility/Utility'
import { _getMetadataElement } from '../../../utility/UtilitySerialize'
import { createSvgElement, setClipPath } from '../../../utility/UtilitySvg'
import { readNumber, writeAttributes } from '../../elements'
import { kavri } from '../../engine'

/** Begins the ids of their clip paths. */
export const CROPPED_PICTURE = 'picture'

/**
 * The elements that show a picture. A cropped picture is cut by its viewport; while the user crops it,
 * all of it is shown, and a mask dims what lies outside the crop rectangle.
 */
export class PictureParts {
  constructor(private readonly picture: SVGElement) {}

  private get viewport(): SVGElement | null {
    return this.picture.querySelector('svg')
  }

  /** The whole picture. Its rows run down from y = 0. */
  getPictureRect(): GeomRect {
    const image = this.picture.querySelector('image')
    if (!image) return new GeomRect()
    const height = readNumber(image, 'height')
    return new GeomRect({ x: 0, y: -height, width: readNumber(image, 'width'), height })
  }

  isCropping(): boolean {
    return this.getCropRects() !== undefined
  }
  private getCropRects() {
    const rects = this.picture.querySelectorAll('rect')
    return rects.length === 2 ? { surround: rects[0], crop: rects[1] } : undefined
  }

  getCropRect(): GeomRect {
    const crop = this.getCropRects()?.crop
    if (crop) {
      const [x, y, width, height] = ['x', 'y', 'width', 'height'].map((name) => readNumber(crop, name))
      return new GeomRect({ x, y, width, height })
    }
    const box = this.viewport
      ?.getAttribute(svgAttr.viewBox)
      ?.trim()
      .split(/[\s,]+/)
      .map(Number)
    if (box?.length !== 4 || !box.every(Number.isFinite)) return this.getPictureRect()
    const [x, y, width, height] = box
    return new GeomRect({ x, y: -y - height, width, height })
  }

  /** Shows only that part of the picture; it stays where it was. */
  showCropped(rect: GeomRect): void {
    const [left, top] = [rect.left, -rect.top || 0]
    const [width, height] = [rect.Width(), rect.Height()]
    const viewport = this.viewport
    if (!viewport) return
    writeAttributes(viewport, {
      x: null,
      y: null,
      width,
      height,
      viewBox: `${left} ${top} ${width} ${height}`,
    })
    const frame = viewport.parentElement
    frame?.setAttribute(svgAttr.transform, `scale(1, -1) translate(${left}, ${top})`)
    frame?.removeAttribute(svgAttr.clipPath)
  }

  isCropped(): boolean {
    return !this.getCropRect().isEqual(this.getPictureRect())
  }

  /** Only browsers cut a drawing to its viewport. Others would show what was cropped away. */
  clipInFile(): void {
    const crop = this.getCropRect()
    const { ownerSVGElement: drawing } = this.picture
    if (!drawing || !this.isCropped()) return
    const shown = new GeomRect({ x: 0, y: 0, width: crop.Width(), height: crop.Height() })
    setClipPath(drawing, this.viewport!.parentElement, shown, CROPPED_PICTURE)
  }

  startCropping(crop = this.getCropRect()): void {
    if (!this.isCropping()) this.addCropElements()
    this.showCropped(this.getPictureRect())
    this.setCropRect(crop)
  }

  setCropRect(crop: GeomRect): void {
    const rects = this.getCropRects()
    if (!rects) return
    place(rects.surround, this.getPictureRect())
    place(rects.crop, crop)
    this.refreshMaskId()
  }

  /** Keeps the crop rectangle as it stands. */
  stopCropping(crop = this.getCropRect()): void {
    this.showCropped(crop)
    const rects = this.getCropRects()
    if (!rects) return
    rects.surround.remove()
    rects.crop.remove()
    this.picture.querySelector('defs')?.remove()
    this.picture.removeAttribute(svgAttr.mask)
  }

  private addCropElements(): void {
    const surround = createSvgElement('rect')
    const crop = createSvgElement('rect')
    writeAttributes(surround, { id: kavri.diagramManager.getNextShapeId(), stroke: '10', fill: '#666666' })
    writeAttributes(crop, { id: kavri.diagramManager.getNextShapeId(), fill: '#ffffff' })
    const metadata = _getMetadataElement(this.picture)
    if (metadata) metadata.after(surround, crop)
    else this.picture.prepend(surround, crop)

    const defs = document.createElementNS(Namespace.svg, 'defs')
    const mask = document.createElementNS(Namespace.svg, 'mask')
    const picture = this.getPictureRect()
    writeAttributes(mask, { x: 0, y: 0, width: picture.Width(), height: picture.Height() })
    mask.append(reference(surround), reference(crop))
    defs.append(mask)
    this.picture.append(defs)
  }

  /** A new id makes the page draw the mask anew. */
  private refreshMaskId(): void {
    const mask = this.picture.querySelector('mask')
    if (!mask) return
    mask.id = String(hashCode(new XMLSerializer().serializeToString(mask)))
    this.picture.setAttribute(svgAttr.mask, `url(#${mask.id})`)
  }
}

function place(element: Element, rect: GeomRect): void {
  writeAttributes(element, { x: rect.left, y: rect.bottom, width: rect.Width(), height: rect.Height() })
}

function reference(element: Element): SVGElement {
  const use = document.createElementNS(Namespace.svg, 'use')
  use.setAttributeNS(Namespace.xlink, 'xlink:href', `#${element.id}`)
  return use
}
