import { ask } from '@/platform/dialogs'
import { queryCounts, recordEvent, type Counted, type Counts } from '@/services/readCounts'
import type { Article } from './article'

export interface ArticlePage {
  knowledgeItem: Article
  /** As the service has counted them; the page shows one reader more. */
  totalNum: number
  likeNum: number
  /** The user likes the article; he can do so once. */
  isLike: boolean
  clickLike(): void
}

export function knowledgeItemController(screen: ArticlePage): void {
  const article: Counted = { OBJECT: 'knowledge', OBJ_ID: screen.knowledgeItem.id! }
  let isTold = false
  const answered = (counts: Counts | undefined): counts is Counts => {
    // Several questions go out together; that none of them got through is said once.
    if (!counts && !isTold) void ask({ message: 'error', buttons: ['确定'] })
    isTold ||= !counts
    return Boolean(counts)
  }
  const total = ({ num1 }: Counts) => (num1 ? Number(num1) : 0)
  /** With the event that was sent beside the question. */
  const totalNow = (counts: Counts) => (counts.num1 ? total(counts) + 1 : 0)

  async function getVistorsNum() {
    const counts = await queryCounts('total', article, 'read')
    if (answered(counts)) screen.totalNum = totalNow(counts)
  }
  async function getLikeNum() {
    const counts = await queryCounts('gettotal', article, 'like')
    // Asked before the user could like it: what he has added meanwhile is not in it.
    if (answered(counts)) screen.likeNum += total(counts)
    const own = await queryCounts('get', article, 'like')
    // A tap meanwhile counts.
    if (answered(own)) screen.isLike ||= Boolean(own.length)
  }

  Object.assign(screen, {
    totalNum: 0,
    likeNum: 0,
    isLike: false,
    clickLike() {
      screen.isLike = true
      screen.likeNum++
      recordEvent(article, 'like')
    },
  } satisfies Partial<ArticlePage>)
  recordEvent(article, 'read')
  void getVistorsNum()
  void getLikeNum()
}
