import { h, type FunctionalComponent } from 'vue'
import { root } from '@/app/state'

/** The chart cards in their order. Their flag and name come from different hands and differ for two. */
const CARDS = [
  { flag: 'reportOfOptyTop5' },
  { flag: 'reportOfAccntType' },
  { flag: 'reportOfBriefingForThisMonth2', title: '本月数据简报(个)' },
  { flag: 'reportOfOptySaleFunnel', title: '商机销售漏斗' },
  { flag: 'reportOfVisitSuccessRate' },
  { flag: 'reportOfSaleSituationLastWeek' },
  { flag: 'reportOfSaleSituationThisWeek' },
  { flag: 'salesForecastReportForMe', name: 'SalesForecastForMe', title: '商机销售预测(万元)' },
  { flag: 'salesForecastReportForTeam', name: 'SalesForecastForTeam', title: '商机销售预测(万元)' },
] as const satisfies { flag: string; name?: string; title?: string }[]

export type ReportCard = { flag: (typeof CARDS)[number]['flag']; name?: string; title?: string }

type Flags = Partial<Record<ReportCard['flag'], boolean>>
declare module '@/app/state' {
  interface Shared extends Flags {
    /** The names of the cards that the home screen shows. */
    homeReportListNum?: string[]
  }
}

export const checkShow = (name: string): boolean => root.homeReportListNum?.includes(name) ?? false

/** A card needs both its flag and its name in the list. */
export const shownCards = (): ReportCard[] =>
  CARDS.filter((card: ReportCard) => root[card.flag] === true && checkShow(card.name ?? card.flag))

const BRIEFING = {
  acctcount: '新增客户',
  contcount: '新增联系人',
  cluecount: '新增线索',
  optycount: '新增商机',
  actioncount: '商机跟进',
  ordercount: '新增订单',
}

/** The figures of the month's briefing, for its card: each number above its name. */
export const Briefing: FunctionalComponent<{ row: Partial<Record<keyof typeof BRIEFING, number | string>> }> = ({ row }) =>
  h('div', { class: 'briefing' }, Object.entries(BRIEFING).map(([field, name]) => h('div', [h('b', row[field as keyof typeof BRIEFING]), name])))
Briefing.props = ['row']
