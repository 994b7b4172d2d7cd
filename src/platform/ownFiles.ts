let keeping: Promise<boolean> | undefined

/**
 * Has the app's own files kept on the phone, and answers whether they are there: without a network no page opens otherwise.
 * Where the browser keeps none there is nothing to wait for.
 */
export function keepOwnFiles(): Promise<boolean> {
  keeping ??= install().catch(() => false)
  // What has failed is tried again when it is asked for next.
  void keeping.then((isKept) => isKept || (keeping = undefined))
  return keeping
}

async function install(): Promise<boolean> {
  const registration = import.meta.env.PROD && (await navigator.serviceWorker?.register('./sw.js'))
  const worker = registration && registration.installing
  if (!worker) return true
  return new Promise((resolve) => {
    const look = () => {
      // Until a newer version is complete the former one serves, and where it fails.
      if (worker.state === 'redundant') resolve(Boolean(registration.active))
      if (worker.state === 'activated' || (worker.state === 'installed' && registration.active)) resolve(true)
    }
    worker.addEventListener('statechange', look)
    look()
  })
}
