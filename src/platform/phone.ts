/**
 * What only the phone's shell can do. The shell offers its functions on `window.phone`, a browser has
 * none of them. Each capability names its own beside the code that calls it:
 *
 *     declare module './phone' { interface Phone { scanCode(): Promise<string> } }
 *
 * A test records calls by putting functions of its own there.
 */
export interface Phone {}

/** The device can't do what was asked for, which is another thing than having failed at it. */
export class NotAvailable extends Error {}

export const phone = (): Partial<Phone> => (globalThis as { phone?: Partial<Phone> }).phone ?? {}

/** The shell's function, or `NotAvailable` thrown. */
export function ability<K extends keyof Phone>(name: K): Phone[K] {
  const found = phone()[name]
  if (!found) throw new NotAvailable(name)
  return found as Phone[K]
}
