/** The messenger's bridge in the pages that its browser shows. */
interface Bridge {
  call(name: string): void
}

/** Closes the messenger's browser window; elsewhere there is none to close. */
export function closeWindow(): void {
  ;(globalThis as { WeixinJSBridge?: Bridge }).WeixinJSBridge?.call('closeWindow')
}
