import DOMPurify from 'dompurify'

// In a file of its own, so that pages without foreign markup don't load the sanitiser.

// A link followed within the app would take the place of the app, and what was typed there.
DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  if (element.tagName !== 'A') return
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noopener noreferrer')
})

/**
 * Markup written by users or mail senders, safe for `v-html`. Style sheets go too: those of a mail
 * would restyle the whole app.
 */
export const to_trusted = (markup: unknown): string =>
  DOMPurify.sanitize(String(markup ?? ''), { FORBID_TAGS: ['style'] })
