interface Shell {
  app?: { exitApp?: () => void }
}

const shell = () => navigator as Navigator & Shell

/** Hears the device's back button or gesture: from the phone's shell, or in a browser by an entry in its history. */
export function onBackButton(run: () => void): void {
  if (shell().app) return document.addEventListener('backbutton', run)
  const stay = () => history.pushState('stay', '')
  stay()
  addEventListener('popstate', () => {
    stay()
    run()
  })
}

/** On a keyboard, Escape is the way back; not while it ends the choice of a character. */
export const onEscape = (run: () => void): void =>
  addEventListener('keydown', ({ key, isComposing, defaultPrevented }) => key === 'Escape' && !isComposing && !defaultPrevented && run())

export function closeApp(): void {
  if (shell().app?.exitApp) return shell().app!.exitApp!()
  // A page can only close itself where a script opened it; else it steps back out of the app.
  window.close()
  history.go(-2)
}
