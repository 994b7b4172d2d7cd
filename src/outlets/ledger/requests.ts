import { showAlert } from '@/app/alert'
import type { CollectingOpener } from '@/records/collecting'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { runQuery } from '@/services/query'

/** Whether a line's figures are known. Until then a report would overwrite them with zeros. */
export type LineState = 'loading' | 'failed' | 'ready'

/** Asks how a line stands today; there is none when nothing was reported so far. */
export async function queryLine<Line extends object>(screen: { state: LineState }, params: object): Promise<Partial<Line> | undefined> {
  screen.state = 'loading'
  const reply = await runQuery<unknown, Envelope & { rows?: Partial<Line>[] }>({
    path: '/qz/kaSaleStorage/querySaleStorage',
    params,
    mask: false,
    refused: () => '操作异常',
    failed: '操作异常',
  })
  screen.state = reply ? 'ready' : 'failed'
  return reply?.rows?.[0]
}

/** Sends what came and went today, and leaves the page once it is accepted. */
export async function sendReport(screen: CollectingOpener, report: object): Promise<void> {
  const saved = await runAction({
    path: '/qz/kaSaleStorage/insertOrUpdateSaleStorage',
    about: screen,
    body: report,
    refused: () => '提交失败',
    failed: '系统错误',
  })
  if (!saved) return
  screen.addBack('psi')
  showAlert('提交成功')
}
