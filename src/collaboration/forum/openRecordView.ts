import { root } from '@/app/state'
import type { PageStack } from '@/app/stack'
import { DISCUSSED, isDiscussed } from '@/records/discussions'
import { wordsOf } from '@/services/http'
import { runQuery } from '@/services/query'

declare module '@/app/state' {
  interface Shared {
    /** The record that a discussion is about, as it was when it was last looked at. */
    forumModelItem: object | undefined
  }
}

/** Shows the record of a discussion as it is now. Without an answer from the server it says so and answers false. */
export async function openRecordView(kind: unknown, id: string | undefined, stack: PageStack): Promise<boolean> {
  if (!isDiscussed(kind)) return true
  const { path, page } = DISCUSSED[kind]
  const asking = stack.pages.at(-1)
  let isAnswered = true
  const reply = await runQuery<object>({
    path, params: { id }, refused: (message) => message,
    failed: (failure) => ((isAnswered = false), wordsOf(failure) || '系统错误!'),
  })
  // Not over whatever the user has gone on to meanwhile.
  if (reply && stack.pages.at(-1) === asking) {
    root.forumModelItem = reply.result
    stack.pushPage(page)
  }
  return isAnswered
}
