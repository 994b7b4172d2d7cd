/** Cuts what was typed back to the number at its start. */
export function ValidateNumber(element: { value: string }, text: string): false {
  const number = text.match(/^\d+\.?\d*/)?.[0] ?? ''
  if (number !== text) element.value = number
  return false
}
