/** A snapshot of everything that fixes the place and size of a shape. Its class tells the kind. */
export abstract class _PosnBase {
  constructor(fields: object) {
    Object.assign(this, fields)
  }
}

/** The base class of a kind of record with these fields. */
export function recordOf<Fields extends object>() {
  return _PosnBase as unknown as abstract new (
    fields: Fields,
  ) => _PosnBase & Fields
}
