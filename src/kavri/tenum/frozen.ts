export type ValueOf<Group> = Group[keyof Group]

/**
 * Freezes a constant group and the groups in it, and types its values literally. Groups have no
 * prototype: names that come from files and hosts, such as "constructor", find nothing in them.
 */
export function frozen<const Group extends object>(group: Group): Group {
  for (const value of Object.values(group)) if (typeof value === 'object') frozen(value)
  return Object.freeze(Array.isArray(group) ? group : Object.setPrototypeOf(group, null))
}
