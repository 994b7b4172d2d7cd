import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { getNowDateShort, isEmpty } from '@/app/helpers'
import { gotoMenu } from '@/navigation/menus'
import { photosArrived } from '@/photos/unsent'
import { runAction } from '@/services/action'
import { getServiceTime } from '@/services/clock'
import { getId } from '@/services/ids'

export interface NewReport {
  report: {
    id: string
    note: string
    noteTitle: string
    simpleNote: string
    publicFlg: '' | 'Y' | 'N'
    submitDate: string
    platform: string
    address: string
    longitude: string
    latitude: string
  }
  ItemPageIsReadOnly: boolean
  reportSave(publicFlg: 'Y' | 'N'): Promise<void>
}

export function dailyReportNewController(screen: NewReport): void {
  Object.assign(screen, {
    report: {
      id: getId(), note: '', noteTitle: '', simpleNote: '', publicFlg: '', submitDate: getNowDateShort(), platform: ROOT.CLIENT_TYPE,
      address: '', longitude: '', latitude: '',
    },
    ItemPageIsReadOnly: false,
    async reportSave(publicFlg) {
      if (isEmpty(screen.report.note)) return showAlert('内容不能为空')
      if (!photosArrived(screen.report.id)) return
      const saved = await runAction({
        path: '/qz/daily/insert', body: { ...screen.report, publicFlg }, done: '提交成功',
        refused: () => '提交失败，请重新提交', failed: '提交失败，系统错误，请联系管理员',
      })
      if (saved) gotoMenu('daily')
    },
  } satisfies NewReport)
  void getServiceTime()
}
