/** The messenger's bridge in the pages that its browser shows. */
interface Bridge {
  call(name: string): void
}

const bridge = () => (globalThis as { WeixinJSBridge?: Bridge }).WeixinJSBridge

/** Closes the messenger's browser window. Whoever goes on after it has a page to show: the window stays. */
export async function closeWindow(): Promise<void> {
  if (!bridge()) {
    // It often comes after the page, and in some windows never.
    await new Promise((resolve) => {
      document.addEventListener('WeixinJSBridgeReady', resolve, { once: true })
      setTimeout(resolve, 1000)
    })
  }
  bridge()?.call('closeWindow')
  await new Promise((resolve) => setTimeout(resolve, 500))
}

/** What the page proves to the messenger, and the functions it asks for. */
interface MessengerConfig {
  debug: boolean
  appId: string
  timestamp: number
  nonceStr: string
  signature: string
  jsApiList: string[]
}

/** The messenger's kit for web pages. */
export interface MessengerKit {
  config(config: MessengerConfig): void
  ready(run: () => void): void
  error(run: () => void): void
  hideOptionMenu(): void
}

let kit: Promise<MessengerKit> | undefined

/** Loads the kit, which the messenger's maker offers at `address`; a failed attempt is repeated each second. */
export function loadMessengerKit(address: string): Promise<MessengerKit> {
  kit ??= new Promise((resolve) => {
    const load = () => {
      const script = Object.assign(document.createElement('script'), { src: address })
      script.onload = () => resolve((globalThis as { wx?: MessengerKit }).wx!)
      script.onerror = () => {
        script.remove()
        setTimeout(load, 1000)
      }
      document.head.append(script)
    }
    load()
  })
  return kit
}
