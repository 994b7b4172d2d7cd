/** The folder in the browser's private file system that holds the databases. */
export const FOLDER = '.offline-store'

/** False on a phone that has never kept any. To ask the databases themselves would load their whole engine. */
export async function hasDatabases(): Promise<boolean> {
  try {
    await (await navigator.storage.getDirectory()).getDirectoryHandle(FOLDER)
    return true
  } catch {
    return false
  }
}
