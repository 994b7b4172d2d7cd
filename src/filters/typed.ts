// What users type on the phone, where the server keeps markup. `MarkupView` shows it.

/** The text as markup that shows just what was typed: a bare "<" would swallow what follows it. */
export const toMarkup = (typed: string): string => typed.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

/** Markup of a desktop, which no text field can show without its tags. It is edited and saved as it is. */
export const hasTags = (markup: string | undefined): boolean => /<[a-z/!]/i.test(markup ?? '')

/** What was typed, to be edited. */
export const toTyped = (markup: string): string => markup.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&amp;', '&')
