type Arrival = Promise<File | undefined>

/**
 * Stands for a file that its user has chosen, until a slow share has given it.
 * @param arrival nothing if it can't be read: of that the user has heard
 */
export const expectFile = (name: string, type: string, arrival: Arrival): File =>
  Object.assign(new File([], name, { type }), { arrival })

/** The file that it stands for, or itself. */
export const arrived = async <T>(file: T): Promise<T | undefined> => Object(file).arrival ?? file
