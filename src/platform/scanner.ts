import { ability } from './phone'

declare module './phone' {
  interface Phone {
    scanCode(): Promise<string>
  }
}

/** The text of a bar code or QR code; the empty text when the user gave up. */
export const scanCode = async (): Promise<string> => ability('scanCode')()
