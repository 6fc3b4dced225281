import { ShapeAdd } from '../../command/ShapeAdd'
import type { Transaction } from '../../command/Transaction'
import { agentOf } from '../../shape/agents'
import type { CurbReturnShape } from '../../shape/road/curbReturn'
import type { StreetChanges } from '../../streets/engine/net'
import { agentName, kvrAttr, kvrMeta } from '../../tenum'

/**
 * The streets that the transaction's commands name, and those with new keys. Those that are gone show in what they left behind;
 * a command that acts on no single shape may have changed all.
 */
export function changesOf({ commands }: Transaction, newKeys: readonly number[]): StreetChanges {
  const isKnown = commands.length > 0 && commands.every((command) => 'idShape' in command)
  const endLines = commands.flatMap((command) =>
    command instanceof ShapeAdd && command.endLines
      ? streetKeysOf(command.getShape()).map((key) => [key, command.endLines!] as const)
      : [],
  )
  return {
    ...(isKnown && {
      changed: [...newKeys, ...commands.flatMap((command) => streetKeysOf(command.getShape()))],
    }),
    endLines: new Map(endLines),
  }
}

function streetKeysOf(shape: SVGElement | null): number[] {
  const name = shape?.getAttribute(kvrAttr.agent)
  if (!shape?.isConnected) return []
  if (name === agentName.curbReturn) return agentOf<CurbReturnShape>(shape).getConnectedStreetKeys()
  const isStreet = name === agentName.street || name === agentName.streetTransition
  return isStreet ? [Number(agentOf(shape).getMetadata(kvrMeta.key))] : []
}
