import { showAlert } from '@/app/alert'
import { login, ROOT } from '@/app/config'
import { root } from '@/app/state'
import { LoadDefaultSetting } from '@/navigation/menus'
import { hasDatabases } from '@/platform/database.folder'
import { setItem } from '@/platform/storage'
import { runAction } from '@/services/action'
import { doubtSession, useUser, type User } from '@/services/auth'
import { UnsentFailure } from '@/services/http'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import { store } from './offline/offlineData'

/** A position that the user may work in. */
interface Position {
  postnId: string
  postnName?: string
  orgName?: string
}

export interface PositionSwitch {
  userPostnPageInfo: PageInfo<Position>
  /** The row that is marked; the user's own position until he taps another. */
  postnItem: Position
  reload(): void
  searchMore(): void
  selectBtn(row: Position): void
  changePostn(): Promise<void>
}

export function positionController(screen: PositionSwitch, back: () => void): void {
  screen.postnItem = { postnId: root.user.postn_id }
  screen.reload = () => {
    queryInto(screen, 'userPostnPageInfo', pageInfo('/mobile/postn/queryPostn', { appId: ROOT.APP_ID }))
  }
  screen.searchMore = () => {
    screen.userPostnPageInfo = queryNextPageInfo(screen.userPostnPageInfo)
  }
  screen.selectBtn = (row) => {
    screen.postnItem = row
  }
  screen.changePostn = async () => {
    if (screen.postnItem.postnId === root.user.postn_id) return showAlert('即为当前职位,无需切换')
    const reply = await runAction<User>({
      path: '/mobile/postn/changeLoginPostn',
      about: screen.postnItem,
      body: { ...screen.postnItem, appId: ROOT.APP_ID, userName: root.user.login },
      refused: '切换失败:',
      failed(failure) {
        if (!(failure instanceof UnsentFailure)) doubtSession()
        return '系统错误！'
      },
    })
    if (!reply) return
    take(reply.result)
    back()
    showAlert('切换成功!')
    // What was downloaded for the former position is no base to ask for changes from.
    if (await hasDatabases()) await (await store()).followPosition()
  }
  screen.reload()
}

/** Works on with the user's new record, now and after a renewal of the session. */
function take(user: User): void {
  useUser(user)
  setItem('Quor_User_json_string', JSON.stringify(user))
  setItem('Quor_User_postnId', user.postn_id)
  login.Quor_User_postnId = user.postn_id
  LoadDefaultSetting()
}
