import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import { Widget, zLevel } from '../ui'

const FIRST_SHOW_DELAY = 250

/** What an empty diagram offers to begin with. */
export class StartPanel extends Widget {
  constructor(domNode: HTMLElement) {
    super({}, domNode)
    domNode.style.zIndex = String(zLevel('autoDrawPanel'))
    this.visible = false
    subscribe(Topic.showEmptyDiagramInfo, (isEmpty) => {
      this.visible = isEmpty
    })
    const timer = setTimeout(() => {
      this.visible = kavri.diagramManager.isDiagramEmpty()
    }, FIRST_SHOW_DELAY)
    this.own({ remove: () => clearTimeout(timer) })
  }
}
