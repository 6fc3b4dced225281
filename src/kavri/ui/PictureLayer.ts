/** Written as a value of `transform`. */
type Transform = { toString(): string }

const still = (matrix: Transform): Keyframe[] => {
  const transform = matrix.toString()
  return [{ transform }, { transform }]
}

/**
 * Moves an element on the screen without drawing it anew. A paused animation carries the transform: after
 * a change of the style, the browser would sort all shapes into its layers again, which takes longer than
 * a frame when there are thousands. The element needs `will-change: transform`.
 */
export class PictureLayer {
  private readonly animation: Animation

  constructor(element: SVGSVGElement | HTMLElement) {
    this.animation = element.animate(still('translate(0)'), { duration: 1, fill: 'both' })
    this.animation.pause()
  }

  /** In pixels, from where the element is drawn. */
  move(matrix: Transform): void {
    ;(this.animation.effect as KeyframeEffect).setKeyframes(still(matrix))
  }

  remove(): void {
    this.animation.cancel()
  }
}
