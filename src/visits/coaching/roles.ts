import type { PageFor } from '@/app/pages'
import { root } from '@/app/state'
import type { VisitAssist } from '../records'

/** How the parties of a coaching see it: who coaches plans it and carries it out, the others look at it. */
export interface Role {
  /** Stands in place of header views. */
  title?: string
  /** What tells the server which coachings to list, beside the day. */
  params: () => object
  coaches: boolean
  detail: { title: string; choosePerson: string }
  pages: { detail: PageFor; visits: PageFor<VisitAssist> }
}

const detail = { title: '协访详情', choosePerson: '请点击右下角按钮添加被协访人' }

export const roles = {
  coach: {
    params: () => ({}),
    coaches: true,
    detail: { title: '协防详情', choosePerson: '请点击左下角按钮添加被协访人' },
    pages: { detail: 'html/assistVisit/assist.visit.detail', visits: 'html/assistVisit/assist.visitrecord.list' },
  },
  coached: {
    title: '我的被协访列表',
    params: () => ({ assisterPostnId: root.user.postn_id }),
    coaches: false,
    detail,
    pages: { detail: 'html/beAssist/be.assist.detail', visits: 'html/beAssist/be.assist.visit' },
  },
  participant: {
    title: '我参与的协访列表',
    params: () => ({ filterType: 'participants', postnId: root.user.postn_id }),
    coaches: false,
    detail,
    pages: { detail: 'html/partAssist/part.assist.detail', visits: 'html/partAssist/part.assist.visit' },
  },
} satisfies Record<string, Role>
export type RoleName = keyof typeof roles
