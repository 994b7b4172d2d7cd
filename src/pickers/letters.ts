import { toRaw } from 'vue'
import type { Listed } from './rows'

/** The heading of the people whose names begin with a letter. */
interface Letter {
  letter: string
}

export const isLetter = (entry: object): entry is Letter => 'letter' in entry

const LETTERS: Letter[] = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#'].map((letter) => ({ letter }))

/**
 * People below their first letters, in the order in which they came. A text of initials narrows them to
 * those who have it in theirs.
 */
export function byLetter<Row extends Listed>(rows: readonly Row[], initials = ''): (Row | Letter)[] {
  const text = initials.toUpperCase()
  const groups = new Map<string, Row[]>()
  // Thousands of names that nobody edits need not be watched one by one.
  for (const row of toRaw(rows)) {
    const letter = row.firstLetter?.toUpperCase() ?? ''
    const group = groups.get(letter) ?? []
    groups.set(letter, group)
    if (!text || row.enu?.toUpperCase().includes(text)) group.push(row)
  }
  return LETTERS.flatMap((heading) => {
    const group = groups.get(heading.letter)
    return group && (!text || text.startsWith(heading.letter)) ? [heading, ...group] : []
  })
}
