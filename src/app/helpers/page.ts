/** Cuts what was typed back to the number at its start. */
export function ValidateNumber(element: { value: string }, text: string): false {
  const number = text.match(/^\d+\.?\d*/)?.[0] ?? ''
  if (number !== text) element.value = number
  return false
}

/** The bytes of a Base64 data address, with its media type. */
export function dataURItoBlob(dataUrl: string): Blob {
  const comma = dataUrl.indexOf(',')
  const bytes = Uint8Array.from(atob(dataUrl.slice(comma + 1)), (char) => char.charCodeAt(0))
  return new Blob([bytes], { type: dataUrl.slice('data:'.length, dataUrl.indexOf(';')) })
}

export function getDeviceOrientation(): 'portrait' | 'landscape' {
  const type = screen.orientation?.type ?? 'portrait-primary'
  return type === 'portrait-primary' ? 'portrait' : 'landscape'
}

/** Empties every text input of the document. */
export function ClearAll(): void {
  for (const input of document.querySelectorAll('input')) {
    if (input.type === 'text') input.value = ''
  }
}
