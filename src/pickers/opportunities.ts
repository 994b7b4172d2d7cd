/*
 * Describes pickers for business opportunities, projects and their teams, bank appointments, and
 * the regions, brands and categories of an account. Each descriptor goes through `picker`, which
 * changes its type and nothing else; `pickController` does the work. It calls `current` once on
 * opening and `params` for each query, so both read `root` as it stands at that moment, and
 * whoever opens a picker has to fill the fields beforehand. Entries whose `tap` is 'nothing' are
 * lists to look at: a tap changes no mark and answers nothing.
 */
import { words } from '@/app/helpers'
import { root } from '@/app/state'
import { cny, pndate2 } from '@/filters'
import { getlov } from '@/services/lov'
import { joined, picker } from './pick.controller'
import { main } from './products'
import type { BankOptyRow, OptyRow, ProjectMemberRow, ProjectRow } from './rows'

/** Something of an account's, the main one marked. */
interface Possession {
  name?: string
  regionName?: string
  isDefault?: string
}

/** The first twenty of a kind that a store carries. */
const storeParts = (title: string, path: string, lovType: string) =>
  picker<Possession>({
    title,
    path,
    params: () => ({ accntId: root.currentSelectDealerId, lovType, pageSize: 20 }),
    onePage: true,
    tap: 'nothing',
    shows: (row) => [row.name ?? '', ...main(row.isDefault)],
  })

export const opportunityPickers = {
  'opty.pick': picker<OptyRow>({
    title: '商机列表',
    path: '/mobile/opty/queryByExamplePage',
    // The text is undefined until the first search. From then on the scope stays 'subOrg', even
    // when the user empties the search box, because an empty text is still a text.
    params: ({ searchText }) => ({ security: searchText === undefined ? 'my' : 'subOrg' }),
    searchModel: 'optyPickController',
    current: () => root.currentSelectOpty,
    none: {},
    shows: (row) => [row.optyName, joined('/', row.org, row.typeCd)],
  }),
  'project.pick': picker<ProjectRow>({
    title: '项目列表',
    path: '/mobile/serviceProject/queryAllByExample',
    // The user's own projects first; a search looks through all.
    params: ({ searchText }) => (searchText === undefined ? { empId: root.user.id, searchText: '' } : {}),
    searchModel: 'pickProjList',
    // This holds a project's name, so the preset mark is compared by `currentKey`. After the first
    // tap the mark goes by `id`, which is also how the chosen row is found.
    current: () => root.currentSelectProj,
    currentKey: 'projName',
    shows: (row) => [row.projName, row.projManager ?? ''],
  }),
  'project.team.pick': picker<ProjectMemberRow>({
    title: '团队成员列表',
    path: '/mobile/serviceProjTeam/queryByExamplePage',
    // The blank text goes out with the first load; a search spreads its own text over it.
    params: () => ({ projId: root.pickParam.projId, searchText: '' }),
    searchModel: 'pickTeamProjList',
    current: () => root.currentSelectProjTeam,
    currentKey: 'empId',
    shows: (row) => [`${row.userName}(${row.empNo})`],
  }),
  'bank.opty.pick': picker<BankOptyRow>({
    title: '我的预约',
    path: '/mobile/pick/queryBankingOptyPick',
    params: () => ({ security: 'my' }),
    searchModel: 'bankOptyPickController',
    current: () => root.currentSelectBankOpty,
    shows: (row) => [
      row.optyName,
      words`${pndate2(row.created)} ${getlov(row.stage, 'OPTY_STAGE_BANK')}`,
      row.accnt,
      { text: cny(row.amount), tone: 'bad' },
    ],
  }),
  'saleRegion.multi.pick': picker<Possession>({
    title: '所选的销售区域',
    path: '/mobile/pick/queryMultiSaleRegion',
    params: () => ({ accntId: root.currentSelectDealerId }),
    tap: 'nothing',
    shows: (row) => [row.regionName ?? '', ...main(row.isDefault)],
  }),
  'store.brands.multi.pick': storeParts('所包含的品牌', '/mobile/pick/queryAccntLov1', 'ACCT_STORE_CONT_BRANDS'),
  'store.category.multi.pick': storeParts('所包含的经营品类', '/mobile/pick/queryAccntLov2', 'ACCT_STORE_BUS_CATE'),
}
