/*
 * Answers `Topic.cmdRequestAutoDraw` by asking the current source for the shapes in view and
 * adding them to the diagram. `redraw` takes the same path through the command `requestAutoDraw`,
 * and puts messages for the start and end of the operation around it. Sources answer later, so
 * each request remembers its number and compares it with the shared counter before it draws.
 */
import { EditorState } from '../EditorState'
import { kavri } from '../kavri'
import { nls } from '../nls'
import { toError } from '../service/failures'
import { asView } from '../shape/roles'
import { Topic } from '../tenum'
import { publish, type Subscription, subscribe } from '../topic'
import { GeomRect } from '../utility/GeomRect'
import { autodraw } from './autodraw'
import { addShapesFromJSON } from './geographicShapes'

type Request = [onSuccess?: () => void, onError?: (message: string) => void, replaces?: boolean]

/** Draws what the current source has for the area in view. Of requests that overlap only the newest draws. */
export class AutoDrawRequests implements Subscription {
  private requests = 0
  /**
   * Calls off the redraw that is waiting for its timer and reports it complete; undefined while
   * none waits.
   */
  private delayed: (() => void) | undefined
  private readonly subscription = subscribe(Topic.cmdRequestAutoDraw, (...request) =>
    this.request(...request),
  )

  remove(): void {
    // An answer still to come finds its number outdated and draws nothing.
    this.requests++
    this.delayed?.()
    this.subscription.remove()
  }

  /**
   * Draws anew, while the editor is covered. What was drawn before goes only once there is something to take
   * its place, and in the same undo step.
   */
  redraw(delayMs = 0): void {
    const complete = () => publish(Topic.editorOperationComplete)
    const fail = (message: string) => {
      console.log(`AutoDraw failed: ${message}`)
      complete()
      report(message)
    }
    // Raised here as well as in `request`, so an older answer that arrives during the delay no
    // longer draws.
    this.requests++
    publish(Topic.editorOperationInProgress, nls.core.autoDrawInProgress)
    // A redraw that was still waiting gets its own completion: after two delayed calls there are
    // two starts, and the first is completed here.
    this.delayed?.()
    const run = () => {
      // Cleared first, so that a later `redraw` or `remove` doesn't complete this operation a
      // second time.
      this.delayed = undefined
      EditorState.executeCommand('requestAutoDraw', complete, fail, true)
    }
    if (delayMs === 0) run()
    else {
      const timer = setTimeout(run, delayMs)
      this.delayed = () => {
        clearTimeout(timer)
        complete()
      }
    }
  }

  private request(...[onSuccess = () => {}, onError = report, replaces = false]: Request): void {
    const request = ++this.requests
    const { diagramManager } = kavri
    const { generation } = diagramManager
    const isOvertaken = () => request !== this.requests
    // A request that was overtaken ends as a success even if it failed, so its caller is released
    // without an error message.
    const fail = (failure: unknown) => {
      if (isOvertaken()) onSuccess()
      else onError(toError(failure).message)
      return true
    }
    // Has its own catch, since a source may call it long after the try below has been left.
    const draw = (json: string) => {
      try {
        if (isOvertaken()) onSuccess()
        else addShapesFromJSON(json, onSuccess, fail, { generation, replaces, isOvertaken })
      } catch (error) {
        fail(error)
      }
    }
    try {
      const source = autodraw.getCurrentDataSource()
      if (!source) throw new Error(nls.nlsGis.unableToSetCurrentDataSource)
      source.addShapes(findArea(), draw, fail)
    } catch (error) {
      fail(error)
    }
  }
}

function report(message: string): void {
  publish(Topic.exceptionOccurred, new Error(message))
}

/**
 * Takes the rectangle of the active view, or the visible part of the canvas if there is no such
 * view.
 */
function findArea(): GeomRect {
  const view = asView(kavri.diagramManager.findActiveView())?.getViewState().viewRect
  if (!view) return kavri.diagramManager.getConstrainedVisibleCanvasRect()
  return new GeomRect({ x: view.left, y: view.top }, { x: view.right, y: view.bottom })
}

declare module '../topic' {
  interface TopicValues {
    [Topic.cmdRequestAutoDraw]: Request
  }
}
