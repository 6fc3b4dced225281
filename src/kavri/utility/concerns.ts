/** What a class has whose methods lie in several objects. */
export type Joined<Concerns extends readonly object[]> = Concerns extends readonly [
  infer First,
  ...infer Rest extends readonly object[],
]
  ? First & Joined<Rest>
  : unknown

/** Puts the methods of all these objects on the class. */
export function addConcerns(Class: { prototype: object }, concerns: readonly object[]): void {
  for (const [name, method] of concerns.flatMap(Object.entries)) {
    if (Object.hasOwn(Class.prototype, name)) throw new Error(`${name} is defined twice.`)
    Reflect.set(Class.prototype, name, method)
  }
}
