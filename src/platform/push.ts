import { phone } from './phone'

declare module './phone' {
  interface Phone {
    /** The number under which the push service knows this phone; empty until it has given one. */
    pushId(): Promise<string>
    /** `run` gets the text of every push notification that the user opens. */
    onPushOpened(run: (text: string) => void): void
    /** `run` gets every message that is meant for the app and not shown by the phone. */
    onPushMessage(run: (message: { type: string; text: string }) => void): void
  }
}

const SECOND = 1000

/** Asks each second until the push service has given the phone its number. Without the service there is none. */
export async function waitForPushId(): Promise<string> {
  const { pushId } = phone()
  if (!pushId) return ''
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, SECOND))
    const id = await pushId()
    if (id) return id
  }
}

export const onPushOpened = (run: (text: string) => void): void => phone().onPushOpened?.(run)

/** `run` gets the text of what the server hands to the app by push. The latest one to ask is the only one who hears. */
export const onPushPayload = (run: (text: string) => void): void => phone().onPushMessage?.(({ type, text }) => type === 'payload' && run(text))
