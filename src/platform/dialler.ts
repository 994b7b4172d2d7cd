/** Opens the phone's dialler. What isn't part of a number can't get into its address. */
export function dial(number: unknown): void {
  location.href = `tel:${String(number ?? '').replace(/[^\d+-]/g, '')}`
}
