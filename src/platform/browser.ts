/** Addresses that came from outside may open web pages and nothing else. */
export const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address)

/** Opens a web page beside the app. False where that is refused. */
export function openOutside(address: string): boolean {
  if (!isWebAddress(address)) return false
  // The option "noopener" would hide whether a window came up.
  const opened = window.open(address, '_blank')
  if (opened) opened.opener = null
  return opened !== null
}

interface InAppWindow {
  addEventListener(event: 'loadstop', listener: (event: { url: string }) => void): void
  close(): void
}

/** The shell's own browser window, which tells the pages it has loaded. */
interface InAppBrowser {
  open(address: string, target: string, options: string): InAppWindow
}

/** Opens the page in the app's own window, and closes it on a page whose address holds `closeOn`. False where it is refused. */
export function openInApp(address: string, closeOn?: string, options = 'location=no'): boolean {
  const browser = (globalThis as { cordova?: { InAppBrowser?: InAppBrowser } }).cordova?.InAppBrowser
  if (!browser || !isWebAddress(address)) return openOutside(address)
  const opened = browser.open(address, '_blank', options)
  if (closeOn) {
    opened.addEventListener('loadstop', ({ url }) => {
      if (url.includes(closeOn)) opened.close()
    })
  }
  return true
}
