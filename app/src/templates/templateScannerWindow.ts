/** Resolves once the hidden window that reads the template folder is closed; there is none yet. */
export async function close(): Promise<void> {}
