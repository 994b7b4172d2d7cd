import { words } from '@/app/helpers'
import { root } from '@/app/state'
import { runAction } from '@/services/action'
import { always } from '../kinds/kind'
import type { VisitAssist } from '../records'

/** Somebody who takes part in a coaching beside the coach and the coached person. */
export interface Participant {
  id: string
  /** The `assistedId` of the coaching. */
  assistedId: string
  postnId: string
  participantsId: string
  participantsName: string
  participantsPostnName: string
  orgId: string
  participantsOrgName: string
}

const coach = () => words`${root.user.postn_name}${root.user.name}`
const coached = ({ assisterPostnName, assisterName }: VisitAssist) => words`${assisterPostnName}${assisterName}`

/** What those concerned are told on their phones. */
export const pushNotes = {
  coached: ({ schedule }: VisitAssist) => `您将于${schedule}被${coach()}协访`,
  added: (coaching: VisitAssist) => `您将于${coaching.schedule}参与${coach()}协访${coached(coaching)}`,
  removed: (coaching: VisitAssist) => `您参与的${coach()}在${coaching.schedule}协助${coached(coaching)}的日程已被取消`,
}

/**
 * Saves who takes part, and answers them as they are stored: somebody may have been invited already. The note names the
 * coached person as he is now: he may have changed since they were chosen.
 */
export async function saveParticipants(coaching: VisitAssist, participants: Participant[], more = {}): Promise<Participant[] | undefined> {
  const push = { pushNote: pushNotes.added(coaching), pushType: 'push' }
  const saved = await runAction<Participant[] | null>({
    path: '/qz/visitAssist/batchInsertParticipants',
    about: coaching,
    body: participants.map((row) => ({ ...row, ...push, ...more })),
    ...always('保存参与人失败'),
  })
  return saved && (saved.result ?? participants)
}
