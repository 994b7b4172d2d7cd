// What only one of the app's tabs may do at a time. A browser without a secure connection can't tell its tabs apart.

/** Runs the work once nobody else does any under this name. */
export const alone = <T>(name: string, work: () => Promise<T>): Promise<T> =>
  navigator.locks ? navigator.locks.request(name, work) : work()

/** Runs the work unless somebody else does some under this name, or might do. */
export async function ifAlone(name: string, work: () => Promise<void>): Promise<void> {
  await navigator.locks?.request(name, { ifAvailable: true }, async (lock) => lock && work())
}
