import { kavri } from '../kavri'
import { type QueuedRequest, RequestQueue } from '../mapping/RequestQueue'
import { Topic } from '../tenum'
import { publish } from '../topic'

/** The requests for the map on the screen. They outlive the map layer's agent, which an undo replaces. */
export class MapUpdates {
  /** Whether anybody may be showing how a request has ended. */
  private hasTold = false
  private readonly queue = new RequestQueue({
    onBegin: () => {
      this.hasTold = true
      publish(Topic.beginMapUpdate)
    },
    onEnd: () => publish(Topic.endMapUpdate, kavri.diagramManager.getMapLayer().getError()),
  })

  add(request: QueuedRequest): void {
    this.queue.add(request)
  }

  /** An error that is shown goes too. */
  cancel(): void {
    if (this.hasTold && !this.queue.isRunning) publish(Topic.endMapUpdate, undefined)
    this.hasTold = false
    this.queue.cancel()
  }
}
