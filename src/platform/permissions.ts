/** The phone's permissions, as its shell hands them out; elsewhere the browser asks by itself. */
interface Permissions {
  has(names: string[]): Promise<boolean>
  request(names: string[]): Promise<boolean>
}

/** What the app can't work without on Android. A refusal shows where the ability is used. */
const NEEDED = ['WRITE_EXTERNAL_STORAGE', 'CAMERA', 'READ_EXTERNAL_STORAGE', 'RECORD_AUDIO']

export async function askPermissions(): Promise<void> {
  const shell = (globalThis as { permissions?: Permissions }).permissions
  if (shell && !(await shell.has(NEEDED))) await shell.request(NEEDED)
}
