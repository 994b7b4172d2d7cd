import { ability, phone } from './phone'

declare module './phone' {
  interface Phone {
    /** Looks for an app, by its package on Android and by its address scheme on iOS. */
    hasApp(name: string): Promise<boolean>
    /** Opens an address that belongs to another app. */
    openApp(address: string): void
  }
}

/** False also where the phone can't say. */
export const hasApp = async (name: string): Promise<boolean> => (await phone().hasApp?.(name)) ?? false

export const openApp = (address: string): void => ability('openApp')(address)
