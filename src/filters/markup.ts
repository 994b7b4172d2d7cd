import DOMPurify from 'dompurify'

// In a file of its own, so that pages without foreign markup don't load the sanitiser.

/**
 * Markup written by users or mail senders, safe for `v-html`. Style sheets go too: those of a mail
 * would restyle the whole app.
 */
export const to_trusted = (markup: unknown): string =>
  DOMPurify.sanitize(String(markup ?? ''), { FORBID_TAGS: ['style'] })
