/** Saves a file for the user. The data are a data address, the text of the file, or its bytes. */
export function download(data: string | BlobPart, fileName: string, mimeType: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(toBlob(data, mimeType))
  link.download = fileName
  link.click()
  // The browser reads the file after the click.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/** Browsers refuse to download long data addresses. */
function toBlob(data: string | BlobPart, type: string): Blob {
  const [, base64, content] = (typeof data === 'string' && /^data:[^,]*?(;base64)?,(.*)$/s.exec(data)) || []
  if (content === undefined) return new Blob([data], { type })
  const bytes = base64
    ? Uint8Array.from(atob(content), (char) => char.charCodeAt(0))
    : decodeURIComponent(content)
  return new Blob([bytes], { type })
}
