import { kavri } from '../kavri'
import { _MixinMetadata } from '../shape/_MixinMetadata'
import { agentOf, hasAgent, shapesIn, shapesWith } from '../shape/agents'
import { compose } from '../shape/mixin'
import { _MixinLifeCycle } from '../shape/mixins/_MixinLifeCycle'
import { refreshMeasuredMembers } from '../shape/symbol/group/members'
import { id, kvrAttr, kvrMeta, type LayerName, Namespace } from '../tenum'
import { Subscriptions } from '../topic'
import type { GeomRect } from '../utility/GeomRect'
import type { ParsedOutputOptions } from './outputOptions'

/** What every layer answers. Its element is a group directly in the viewport. */
export abstract class _LayerBase extends compose(_MixinMetadata, _MixinLifeCycle) {
  override version = 2
  protected readonly subscriptions = new Subscriptions()

  override initNew(): boolean {
    if (this.node.id.startsWith(id.layerRoot)) {
      this.setMetadata(kvrMeta.layerName, this.node.id.slice(id.layerRoot.length))
    }
    return true
  }

  getLayerId(): string {
    return this.node.id
  }

  getAgentName(): string | null {
    return this.node.getAttribute(kvrAttr.agent)
  }

  getLayerName(): LayerName {
    return this.getMetadata(kvrMeta.layerName) as LayerName
  }

  getRole(): string | null {
    return this.node.getAttribute(kvrAttr.role)
  }

  getComponent(role: string): SVGElement | null {
    return shapesIn(this.node).find((child) => child.getAttribute(kvrAttr.role) === role) ?? null
  }

  /** Called once the element lies in the viewport. */
  layerReady(): void {
    this.connect()
  }

  /** Begins to listen to the message channels of the layer. */
  connect(): void {}

  /** The agent gives way to another one for the same layer. */
  disconnect(): void {
    this.subscriptions.remove()
  }

  show(): void {
    this.node.removeAttribute('display')
  }

  hide(): void {
    this.node.setAttribute('display', 'none')
  }

  dim(_isInactive: boolean): void {}

  /** Prepares the layer of an output copy; shapes add what must lie above all layers to `topmost`. */
  beforeStore(
    outputRect: GeomRect,
    topmost: SVGElement[],
    options: ParsedOutputOptions,
    unitsPerPixel: number,
  ): void {
    for (const shape of shapesWith(this.node, 'beforeStore')) {
      agentOf(shape).beforeStore?.(outputRect, topmost, options, unitsPerPixel)
    }
    this.show()
  }

  /** Called once stored content has been moved into the layer. */
  afterLoad(): void {
    this.onUOMChange()
  }

  erase(_notify: boolean): void {
    this.node.replaceChildren(...Array.from(this.node.childNodes).filter((child) => !hasAgent(child)))
  }

  showContextMenu(): boolean {
    return !kavri.config.readOnlyMode
  }

  isEmpty(): boolean {
    return this.node.firstElementChild === this.node.lastElementChild
  }

  onZoomPan(_isZoomChanged: boolean, _isPanned: boolean): void {}

  onUOMChange(): void {
    for (const shape of shapesWith(this.node, 'onUOMChange')) agentOf(shape).onUOMChange?.()
    refreshMeasuredMembers(this.node)
  }
}

export function createLayerElement(agent: string, name: string): SVGGElement {
  const layer = document.createElementNS(Namespace.svg, 'g')
  layer.setAttribute(kvrAttr.agent, agent)
  layer.id = id.layerRoot + name
  return layer
}
