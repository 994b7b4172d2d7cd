/** What the phone's shell, and some browsers, tell of the connection. */
interface Connection {
  type?: string
}

/** How the phone is connected, in the words of its network service: "wifi", "4g" …; empty where nobody tells. */
export const connectionType = (): string => (navigator as { connection?: Connection }).connection?.type ?? ''
