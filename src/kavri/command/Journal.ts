import { agentOf, dropAgent, hasAgent } from '../shape/agents'
import { Namespace } from '../tenum'
import { forgetMetadataValues } from '../utility/UtilitySerialize'

/** What a journal needs of the document. */
interface Journaled {
  svgroot: SVGSVGElement
  viewport: SVGElement
}

const EVERYTHING: MutationObserverInit = {
  attributes: true,
  attributeOldValue: true,
  characterData: true,
  characterDataOldValue: true,
  childList: true,
}

/**
 * Notes every change to the document's elements while it is open, and can take all of them back. It
 * serves one synchronous piece of work.
 */
export class Journal {
  private readonly observer = new MutationObserver(() => {})

  constructor(private readonly document: Journaled) {
    this.observer.observe(document.svgroot, EVERYTHING)
    this.observer.observe(document.viewport, { ...EVERYTHING, subtree: true })
  }

  /** Forgets what came before: `takeBack` goes back to here. */
  begin(): void {
    this.observer.takeRecords()
  }

  close(): void {
    this.observer.disconnect()
  }

  /** Puts every element back as it was, the same in the same place. Answers whether one had changed. */
  takeBack(): boolean {
    const changes = this.observer.takeRecords()
    for (const change of changes.toReversed()) revert(change)
    this.observer.takeRecords()
    this.renewAgents(new Set(changes.map((change) => change.target)))
    return changes.length > 0
  }

  /** Agents of changed elements know too much: new ones read the elements again. */
  private renewAgents(changed: Set<Node>): void {
    for (const node of changed) {
      for (let at: Node | null = node; at && at !== this.document.viewport; at = at.parentNode) {
        if (!hasAgent(at)) continue
        if (at.parentNode === this.document.viewport) agentOf(at).loadMetadata()
        else dropAgent(at)
      }
    }
  }
}

function revert(change: MutationRecord): void {
  const { target, type, oldValue } = change
  if (target instanceof Element) forgetMetadataValues(target)
  if (type === 'attributes') {
    const { attributeName: name, attributeNamespace: namespace } = change
    const prefix = namespace === Namespace.xlink ? 'xlink:' : ''
    if (oldValue === null) (target as Element).removeAttributeNS(namespace, name!)
    else (target as Element).setAttributeNS(namespace, prefix + name, oldValue)
  } else if (type === 'characterData') {
    target.nodeValue = oldValue
  } else {
    for (const added of change.addedNodes) if (added.parentNode === target) target.removeChild(added)
    for (const removed of change.removedNodes) target.insertBefore(removed, change.nextSibling)
  }
}
