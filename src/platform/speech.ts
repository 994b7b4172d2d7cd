/*
 * Starts and ends speech recognition through the phone, asking for Mandarin; ending does nothing
 * where the phone lacks that method.
 */
import { ability, phone } from './phone'

declare module './phone' {
  interface Phone {
    listen(speech: { language: string; accent: string }): Promise<string>
    stopListening(): void
  }
}

/** Answers with what the user says. */
export const listen = async (): Promise<string> => ability('listen')({ language: 'zh_cn', accent: 'mandarin' })

export const stopListening = (): void => phone().stopListening?.()
