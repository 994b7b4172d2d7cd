import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { getId } from '@/services/ids'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import type { VisitAssist } from '../records'
import { saveParticipants, type Participant } from './participants'

export const PEOPLE_SEARCH = 'assistEmpPickPage'

export interface Person {
  id: string
  name: string
  postnId: string
  postnName: string
  orgId: string
  orgName: string
  selectedFlag?: boolean
}

/** What the choice of people reads from the coaching below it, and changes there. */
export interface PeopleOpener {
  participantsList: Participant[]
  /** Whom the user coaches today. */
  currentDayAssist: string[]
  /** The coached person is chosen; else participants are. */
  isAddAssistFlag: boolean
  assistVisitDetailNavigator: PageStack
}

export interface People {
  assistEmpPageInfo: PageInfo<Person>
  rows(): Person[]
  footer(): PageInfo<Person>
  isChosen(person: Person): boolean
  choose(person: Person): void
  reload(): void
  searchMore(): void
  confirmAssistEmp(): Promise<void>
}

type Opener = PeopleOpener & { assistVisitDetail: VisitAssist; newAssistTempFlag: boolean }

/** Chooses who is coached, or who else takes part. */
export function assistEmpPickController(screen: People & Opener): void {
  const { assistVisitDetail: coaching, isAddAssistFlag, newAssistTempFlag, assistVisitDetailNavigator: stack } = screen
  const others = isAddAssistFlag ? {} : { filterType: 'notOneEmp', postnId: coaching.assisterPostnId }
  screen.assistEmpPageInfo = pageInfo('/qz/picker/queryPickerEmpList', { orgId: root.user.org_id, ...others })

  function selectAssistEmp(person: Person) {
    const { id = '', name = '', postnId = '', postnName = '', orgId = '', orgName = '' } = screen.isChosen(person) ? {} : person
    Object.assign(coaching, {
      assisterId: id,
      assisterName: name,
      assisterPostnId: postnId,
      assisterPostnName: postnName,
      assisterOrgId: orgId,
      assisterOrgName: orgName,
    })
  }

  /** A save whose answer got lost is repeated under the same ids. */
  const ids = new Map<string, string>()
  function toParticipant({ id, name, postnId, postnName, orgId, orgName }: Person): Participant {
    if (!ids.has(id)) ids.set(id, getId())
    return {
      id: ids.get(id)!,
      assistedId: coaching.assistedId,
      postnId,
      participantsId: id,
      participantsName: name,
      participantsPostnName: postnName,
      orgId,
      participantsOrgName: orgName,
    }
  }

  async function addParticipants() {
    const chosen = screen.rows().filter(({ selectedFlag }) => selectedFlag).map(toParticipant)
    if (!chosen.length) return showAlert('请至少选择一条数据')
    const invited = newAssistTempFlag ? chosen : await saveParticipants(coaching, chosen)
    if (!invited) return
    screen.participantsList.push(...invited)
    stack.popPage()
  }

  Object.assign(screen, {
    rows() {
      const hidden = new Set([root.user.id, ...screen.currentDayAssist, ...screen.participantsList.map((row) => row.participantsId)])
      return screen.assistEmpPageInfo.list.filter(({ id }) => !hidden.has(id))
    },
    /** Counts the people that are shown, though the next page begins after all that have come. */
    footer() {
      const info = screen.assistEmpPageInfo
      const list = screen.rows()
      return { ...info, list, endMessage: info.endMessage.replace(/^\d+ of \d+\+?/, `${list.length} of ${list.length}`) }
    },
    isChosen: ({ id, selectedFlag }) => (isAddAssistFlag ? id === coaching.assisterId : Boolean(selectedFlag)),
    choose(person) {
      if (isAddAssistFlag) selectAssistEmp(person)
      else person.selectedFlag = !person.selectedFlag
    },
    reload: () => void (screen.assistEmpPageInfo = queryPageInfo(screen.assistEmpPageInfo)),
    searchMore: () => void (screen.assistEmpPageInfo = queryNextPageInfo(screen.assistEmpPageInfo)),
    confirmAssistEmp: oneAtATime(async () => {
      if (!isAddAssistFlag) return addParticipants()
      if (!coaching.assisterId) return showAlert('请选择被协访人')
      stack.popPage()
    }),
  } satisfies Partial<People>)

  on('runsearch', ({ model, searchText }) => {
    if (model !== PEOPLE_SEARCH) return
    screen.assistEmpPageInfo.params = { ...screen.assistEmpPageInfo.params, searchText }
    screen.reload()
  })
  screen.reload()
}
