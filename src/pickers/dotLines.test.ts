import { expect, test } from 'vitest'
import { shownLines } from '@/components/rowLines'
import type { Account } from '@/services/account'
import { dotLines } from './dotLines'

test.each([['Store', [], ['5次']], ['KAStore', ['3 行'], []], [undefined, [], []]] as const)(
  'a list of %s counts what is done there, whatever its rows say of themselves', (kind, orders, visits) => {
    const figures = { acctCode: 'A1', visitedCount: 5, acctDiretOrederCount: 3 }
    for (const row of [figures, { ...figures, acctType: 'Store' }]) {
      const [{ tags, end }] = shownLines(dotLines(row as Account, kind)) as [ReturnType<typeof shownLines>[number]]
      expect([tags, end].map((texts) => texts.map(({ text }) => text))).toEqual([orders, visits])
    }
  },
)
