import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { getNowDateShort } from '@/app/helpers'
import { createStack } from '@/app/stack'
import { loadsAnew } from '@/components/loadsAnew'
import { gotoMenu } from '@/navigation/menus'
import { runAction } from '@/services/action'
import { http } from '@/services/http'
import { runQuery } from '@/services/query'
import { always } from '../kinds/kind'
import type { VisitAssist } from '../records'
import type { CoachingList } from './list.controller'
import { pushNotes, saveParticipants, type Participant } from './participants'
import type { PeopleOpener } from './people.controller'

export interface CoachingDetail extends PeopleOpener {
  /** Whether it is known who takes part. */
  state: 'loading' | 'failed' | 'shown'
  /** Who takes part can be changed: by the coach, until the end of the day. */
  canChange: boolean
  /** A new coaching is on the server, though not yet who takes part: it is too late to choose another person. */
  isStored: boolean
  queryParticipants(): Promise<void>
  addAssist(): void
  addParticipanter(): void
  submitData(): Promise<void>
  deleteOneParticipants(participant: Participant): Promise<void>
}

/** A coaching with those who take part: a new one, or one to look at. */
export function assistVisitDetailController(screen: CoachingDetail & CoachingList): void {
  const coaching = screen.assistVisitDetail
  const isNew = screen.role.coaches && screen.newAssistTempFlag
  const stack = createStack()

  async function queryParticipants() {
    screen.state = 'loading'
    const reply = await runQuery<Participant[] | null>({
      path: '/qz/visitAssist/queryAllParticipants',
      params: { assistedId: coaching.assistedId },
      ...always('查询参与人列表出错'),
    })
    if (reply) screen.participantsList = reply.result ?? []
    screen.state = reply ? 'shown' : 'failed'
  }

  async function queryCurrentDayAssist() {
    const params = { securityModel: 'my', currentDate: getNowDateShort(), visitType: 'Assistance' }
    const reply = await http.get<VisitAssist[] | null>('/qz/visitAssist/queryAll', params).catch(() => undefined)
    if (reply?.success) screen.currentDayAssist = (reply.result ?? []).map(({ assisterId }) => assisterId)
  }

  function choose(isAddAssistFlag: boolean) {
    screen.isAddAssistFlag = isAddAssistFlag
    stack.pushPage('html/assistVisit/assist.emp.pick')
  }

  async function store(): Promise<boolean> {
    const stored = await runAction({ path: '/qz/visitAssist/insert', body: coaching, ...always('新建临时协访失败') })
    if (!stored) return false
    screen.isStored = true
    void runAction({
      path: '/mobile/notice/insertMessage',
      about: coaching,
      body: [{ type: 'push', pushNote: pushNotes.coached(coaching), login: coaching.assisterId }],
      mask: false,
      failed: '系统错误！',
    })
    return true
  }

  Object.assign(screen, {
    participantsList: [],
    currentDayAssist: [],
    isAddAssistFlag: false,
    assistVisitDetailNavigator: stack,
    state: 'shown',
    canChange: isNew || (screen.role.coaches && screen.security === 'my' && coaching.schedule.slice(0, 10) === getNowDateShort()),
    isStored: false,
    queryParticipants,
    addAssist: () => choose(true),
    addParticipanter() {
      if (!coaching.assisterPostnId) return showAlert('请先添加被协访人')
      choose(false)
    },
    submitData: oneAtATime(async () => {
      if (!screen.isStored && !(await store())) return
      const { participantsList } = screen
      if (participantsList.length && !(await saveParticipants(coaching, participantsList, { dataOperationType: 'new' }))) {
        // The list below does not know the coaching yet.
        return screen.reload()
      }
      showAlert('新建临时协访成功')
      gotoMenu('assistVisit')
    }),
    async deleteOneParticipants({ id, participantsId }) {
      const removed =
        isNew ||
        (await runAction({
          method: 'GET',
          path: '/qz/visitAssist/deleteParticipants',
          body: { id, pushNote: pushNotes.removed(coaching), pushType: 'push', participantsId },
          refused: () => '删除失败',
          failed: '系统错误，删除失败',
        }))
      if (removed) screen.participantsList = screen.participantsList.filter((row) => row.id !== id)
    },
  } satisfies CoachingDetail)

  if (!isNew) {
    void queryParticipants()
    loadsAnew(queryParticipants)
  }
  if (screen.canChange) void queryCurrentDayAssist()
}
