/** A text of a row. With a sign before it the tone is the sign's alone. */
export interface Fact {
  text?: unknown
  icon?: string
  /** What the sign tells and the text doesn't, for those who don't see it. */
  iconLabel?: string | undefined
  tone?: 'main' | 'good' | 'bad' | 'faint' | 'strong'
  /** Stays on one line, however long it is. */
  cut?: true
}

interface Tag {
  text: unknown
  tone?: 'good' | 'bad' | 'warn' | 'other' | undefined
}

/** A line of a row: what it says, tags beside that, and further facts at its end. */
export type Line =
  | string
  | undefined
  | (Fact & {
      /** The text by which the row is known; without one it is the first. */
      name?: boolean
      /** Texts, or a `Tag` with a tone that tells kinds apart. */
      tags?: unknown[]
      end?: (Fact | string | undefined)[]
    })

const toFact = (given: Fact | string | undefined): Fact => (given && typeof given === 'object' ? given : { text: given })
const toTag = (given: unknown): Tag => (typeof given === 'object' && given ? (given as Tag) : { text: given })
const hasText = ({ text }: Fact) => text != null && text !== ''

/** The lines as they are drawn, without those that say nothing. */
export function shownLines(lines: readonly Line[]) {
  const all = lines.map((line) => (line && typeof line === 'object' ? line : { text: line }))
  const hasName = all.some(({ name }) => name)
  return all
    .map(({ name, tags = [], end = [], ...fact }, i) => ({
      fact,
      isName: hasName ? name === true : i === 0,
      tags: tags.map(toTag).filter(({ text }) => text),
      end: end.map(toFact).filter(hasText),
    }))
    .filter(({ fact, tags, end }) => hasText(fact) || tags.length || end.length)
}

/** Nothing unless both ends are known. */
export const period = (start?: string, end?: string): string => (start && end ? `${start} - ${end}` : '')

/** Of what may have no end yet. */
export const openPeriod = (start?: string, end?: string): string => (start || end ? `${start ?? ''} - ${end ?? ''}` : '')

/** An address; its pin is red once the place on the map is known. */
export const addressLine = (parts: (string | undefined)[], isPlaced: boolean): Line => ({
  text: parts.join(''),
  icon: 'map-pin',
  tone: isPlaced ? 'bad' : 'faint',
})
