import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { pick } from './protocol'
import type { AccountRow } from './rows'

type Text<R> = Extract<keyof R, string>

/**
 * Lets the user choose whom a record is for, into the fields of his id and his name. `leave` takes away what belongs to the
 * customer chosen before. Answers the new one; null for none, and nothing where the user went back.
 */
export async function pickCustomer<R extends object>(
  record: R, [id, name]: readonly [Text<R>, Text<R>], stack: PageStack, leave?: () => unknown,
): Promise<AccountRow | null | undefined> {
  const before = record[id] as string | undefined
  const customer = await pick('accnt.pick', stack, { currentSelectAccnt: before })
  if (customer === undefined) return undefined
  if (!isEmpty(before) && before !== customer?.id) leave?.()
  Object.assign(record, { [id]: customer?.id ?? '', [name]: customer?.acctName ?? '' })
  return customer
}
