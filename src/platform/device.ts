/** What the phone's shell tells of the device; a browser has none. */
interface Device {
  uuid?: string
  model?: string
}

const device = (): Device => (globalThis as { device?: Device }).device ?? {}

export const deviceUUID = (): string => device().uuid ?? ''
export const deviceModel = (): string => device().model ?? ''

/** Runs when the phone's shell reports the device ready; never in a browser. */
export const onDeviceReady = (run: () => void): void => document.addEventListener('deviceready', run, { once: true })
