import type { _CommandBase } from '../../command/_CommandBase'
import { ShapeChangeAttribute } from '../../command/ShapeChangeAttribute'
import { TextGlobalResize } from '../../command/TextGlobalResize'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { WithText } from '../../shape/mixins/_MixinText'
import { asLabelled, asSymbolWithData } from '../../shape/roles'
import type { ShapeAgent } from '../../shape/types'
import type { DataRow } from '../../symbols/rows'
import { Topic, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import type { PointLike } from '../../utility/GeomPoint'
import type { Transactor } from '.'

const labelled = (agent: ShapeAgent | undefined) =>
  agent?.canAttachText() ? asLabelled(agent.node) : undefined

/** Answers the commands that the shape has run; none when it refuses the text. */
const write = (shape: WithText | undefined, text: string, point?: PointLike) =>
  (shape?.updateText(text, point) ?? []) as _CommandBase[]

/** Writes into shapes. */
export const texts = {
  selectedShapesUpdateText(text: string): void {
    const shapes = kavri.diagramManager.getSelectedAgents().flatMap((agent) => labelled(agent) ?? [])
    const isWritten = this.run(TransactionType.shapeSetTextContent, () =>
      shapes.flatMap((agent) => (agent.getTextContent() === text ? [] : write(agent, text))),
    )
    if (!isWritten) publish(Topic.diagramUpdated)
  },

  canTypeLabel(): boolean {
    return labelled(this.getOnlySelected()) !== undefined
  },

  /** Adds what was typed with an input method to the label of the only selected shape. */
  selectedShapeType(text: string): void {
    const agent = labelled(this.getOnlySelected())
    if (agent)
      this.run(TransactionType.shapeSetTextContent, () => write(agent, agent.getTextContent() + text))
  },

  /** Types into the only selected shape. True when the key was not handled. */
  selectedShapeKeyPress(event: KeyboardEvent): boolean {
    const agent = labelled(this.getOnlySelected())
    if (event.ctrlKey || event.metaKey || event.altKey || !agent) return true
    const text = agent.getTextContent()
    const typed = typeKey(text, event)
    if (typed === undefined) return true
    if (typed !== text) this.run(TransactionType.shapeSetTextContent, () => write(agent, typed))
    return false
  },

  /** Labels a unit from the library, also with the vehicle's data, as encoded JSON. */
  onLabelDropOnShape(shape: SVGElement, text: string, point: PointLike, data?: string): void {
    this.run(TransactionType.shapeSetTextContent, () => {
      const commands = write(asLabelled(shape), text, point)
      if (data && asSymbolWithData(shape)) commands.push(...takeData(shape, data))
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
  const value: DataRow[] = JSON.parse(decodeURIComponent(encoded))
  const change = new ShapeChangeAttribute({ idShape: shape.id, attributeName: 'Data', value })
  const commands: _CommandBase[] = []
  if (change.execute()) commands.push(change)
  else change.undo()
  const changed = change.getShape()
  if (!changed) return commands
  if (kavri.diagramManager.isShapeSelected(shape.id)) agentOf(changed).selectionMarksRefresh()
  asSymbolWithData(changed)?.setColorFromData(commands)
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
  // Without a first line it would write a text that nobody sees.
  if (key === 'Enter') return shiftKey ? undefined : text && `${text}\n`
  if (key === 'Backspace') return shiftKey ? undefined : Array.from(text).slice(0, -1).join('')
  return Array.from(key).length === 1 ? text + key : undefined
}
