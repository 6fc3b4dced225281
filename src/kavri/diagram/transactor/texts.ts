import type { _CommandBase } from '../../command/_CommandBase'
import { ShapeChangeAttribute } from '../../command/ShapeChangeAttribute'
import { TextGlobalResize } from '../../command/TextGlobalResize'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { Topic, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import type { PointLike } from '../../utility/GeomPoint'
import type { Transactor } from '.'

/** Shapes with a label. */
interface Labelled {
  getTextContent(): string
  /** Answers the commands that it has run; none when it refuses the text. */
  updateText(text: string, point?: PointLike): _CommandBase[]
  /** Colours a vehicle as its data say. */
  setColorFromData?(commands: _CommandBase[]): void
}

/** Writes into shapes. */
export const texts = {
  selectedShapesUpdateText(text: string): void {
    const shapes = kavri.diagramManager.getSelectedAgents().filter((agent) => agent.canAttachText())
    const isWritten = this.run(TransactionType.shapeSetTextContent, () =>
      shapes
        .map(({ node }) => agentOf<Labelled>(node))
        .flatMap((agent) => (agent.getTextContent() === text ? [] : agent.updateText(text))),
    )
    if (!isWritten) publish(Topic.diagramUpdated)
  },

  /** Types into the only selected shape. True when the key was not handled. */
  selectedShapeKeyPress(event: KeyboardEvent): boolean {
    const shape = this.getOnlySelected()
    if (event.ctrlKey || event.metaKey || event.altKey || !shape?.canAttachText()) return true
    const agent = agentOf<Labelled>(shape.node)
    const text = agent.getTextContent()
    const typed = typeKey(text, event)
    if (typed === undefined) return true
    if (typed !== text) this.run(TransactionType.shapeSetTextContent, () => agent.updateText(typed))
    return false
  },

  /** Labels a unit from the library: with its name, or with the vehicle's data as encoded JSON. */
  onLabelDropOnShape(shape: SVGElement, text: string, point: PointLike, data?: string): void {
    this.run(TransactionType.shapeSetTextContent, () => {
      const agent = agentOf<Labelled>(shape)
      const commands = data ? takeData(shape, data) : agent.updateText(text, point)
      for (const command of commands) {
        if (command instanceof ShapeChangeAttribute) command.isMergeable = false
      }
      return commands
    })
  },

  textMakeLarger(): void {
    resizeText(this, true)
  },
  textMakeSmaller(): void {
    resizeText(this, false)
  },
} satisfies ThisType<Transactor>

function takeData(shape: SVGElement, encoded: string): _CommandBase[] {
  const value: unknown = JSON.parse(decodeURIComponent(encoded))
  const change = new ShapeChangeAttribute({ idShape: shape.id, attributeName: 'Data', value })
  const commands: _CommandBase[] = []
  if (change.execute()) commands.push(change)
  else change.undo()
  const changed = change.getShape()
  if (!changed) return commands
  if (kavri.diagramManager.isShapeSelected(shape.id)) agentOf(changed).selectionMarksRefresh()
  agentOf<Labelled>(changed).setColorFromData?.(commands)
  return commands
}

function resizeText(transactor: Transactor, bSizeIncrease: boolean): void {
  const size = kavri.diagramManager.getDefaultTextSize()
  transactor.run(TransactionType.textSize, () => {
    const command = new TextGlobalResize({ bSizeIncrease })
    command.execute()
    return kavri.diagramManager.getDefaultTextSize() === size ? [] : [command]
  })
}

/** The text after the key; nothing for keys that don't write. */
function typeKey(text: string, { key, shiftKey }: KeyboardEvent): string | undefined {
  if (key === 'Enter') return shiftKey ? undefined : `${text}\n`
  if (key === 'Backspace') return shiftKey ? undefined : Array.from(text).slice(0, -1).join('')
  return Array.from(key).length === 1 ? text + key : undefined
}
