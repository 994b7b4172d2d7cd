import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { addressLine, type Line } from '@/components/rowLines'
import { offline } from '@/navigation/menus'
import { fetchAccount, type Account } from '@/services/account'
import { getlov } from '@/services/lov'
import { joined, picker, type Opening, type PickerKind } from './pick.controller'
import type { AccountRow, AddressRow, CarRow, DealerRow } from './rows'

/** Customers and outlets have lists of their own. */
const statusOf = ({ acctStatus }: AccountRow) => getlov(getlov(acctStatus, 'ACCT_STATUS'), 'QZ_ACC_COOPERATION')

const account = {
  title: '客户列表',
  path: '/mobile/pick/queryAccnt',
  searchModel: 'accntPickController',
  shows: (row: AccountRow): Line[] => [
    row.acctName,
    joined('/', row.contactName, getlov(row.acctType, 'ACCT_TYPE'), statusOf(row)),
    { text: joined('', row.country, row.province, row.city, row.district, row.address), icon: 'map-pin' },
  ],
}

/** What an account is chosen for decides which ones are offered. */
const PURPOSES: Record<string, () => Record<string, unknown>> = {
  accntSelectParAccnt: () => ({ parAccntFilterFlag: 'Y', id: root.currentId }),
  contactSelectDealer: () => ({ acctType: 'DEALER1' }),
  agrSelectDealer: () => ({ acctType: 'DEALER1' }),
}

const ofDealer = ({ host }: Opening) => (isEmpty(host.carOrderAcctId) ? {} : { acctParentId: host.carOrderAcctId })

const outlet = {
  title: '网点列表',
  current: () => root.currentSelectDot,
  searchModel: 'dotPickController',
  shows: (row: Account): Line[] => [
    row.acctName,
    joined(' ', row.acctCode, getlov(row.terminalType, 'QZ_ACC_CHANNELE'), row.dotGrade, row.primaryPostnEmpName),
    addressLine([row.address], !isEmpty(row.lng) && !isEmpty(row.lat)),
  ],
}

const dot: PickerKind<Account> = {
  ...outlet,
  path: '/qz/accounts/queryAllAcctPage',
  params: (opening) => ({
    security: opening.data?.security ?? 'team',
    acctType: 'Store',
    acctStatus: 'N',
    ...ofDealer(opening),
  }),
  // The lists leave out what an order needs to know of its outlet.
  fetch: ({ id }) => fetchAccount('/qz/accounts', id),
}

/** On the offline line: the phone's own outlets, answered as they are. */
const storedDot: PickerKind<Account> = {
  title: outlet.title,
  path: '',
  current: outlet.current,
  shows: outlet.shows,
  local: async () => (await import('@/offline/queries')).queryAccntData({ acctType: 'Store' }) as Promise<Account[]>,
  footer: (count) => `${count}条 ,加载完毕`,
}

const dealer: PickerKind<DealerRow> = {
  title: () => `${root.pickDealerListName}列表`,
  path: '/qz/picker/queryDealer',
  params: ({ data }) => ({ acctType: data?.acctType ?? '' }),
  searchModel: 'dealerPickController',
  key: 'acctId',
  current: () => root.currentSelectDealer,
  shows: (row) => [
    row.acctName,
    { text: row.acctCode, tone: 'main' },
    row.agency ?? '',
    { text: row.address ?? '', icon: 'map-pin' },
  ],
}

/** What the van screens read as "all vans". */
const ALL_CARS: CarRow = { id: '', carNumber: '', warehouseName: '全部', acctName: '' }
const isDealerAdmin = () => root.user.postnType === 'JXSGLY'

const VANS = '/qz/carInfo/queryByExamplePage'

export const accountPickers = {
  'accnt.pick': picker<AccountRow>({
    ...account,
    params: ({ purpose }) => PURPOSES[purpose]?.() ?? {},
    current: () => root.currentSelectAccnt,
    none: {},
  }),
  'accnt.multi.pick': picker<AccountRow & { lineNo?: number | string; click?: boolean }>({
    ...account,
    tap: 'tick',
    arrived(rows) {
      for (const row of rows) {
        const line = root.currentSelectAccntList?.find(({ acctNo }) => String(acctNo) === String(row.id))
        if (line) Object.assign(row, { click: true, lineNo: line.lineNo })
      }
    },
  }),
  'dot.pick': picker<Account>(offline === 'N' ? storedDot : dot),
  'kaStore.pick': picker<Account>({
    ...outlet,
    path: '/qz/kaAccounts/queryDirectByExamplePage',
    params: (opening) => ({ security: 'my', acctType: 'KAStore', acctStatus: 'N', ...ofDealer(opening) }),
  }),
  'dealer.pick': picker<DealerRow>(dealer),
  'kaDealer.pick': picker<DealerRow>({ ...dealer, title: 'KA客户列表', searchModel: 'kaDealerPickController' }),
  'car.pick': picker<CarRow>({
    title: '选择车辆',
    path: VANS,
    params: () => ({
      inventoryType: 'Dealer Car Werehouse',
      status: 'In Use',
      ...(isDealerAdmin() || isEmpty(root.user.postnType) ? { acctId: root.user.acctId } : { security: 'my' }),
    }),
    searchModel: 'carPickController',
    current: () => root.currentSelectCar || null,
    none: {
      text: '全部',
      answer: ALL_CARS,
      isShown: (rows) =>
        (isDealerAdmin() && rows.length > 0) || ['Dealer', 'my'].includes(root.user.dmsSecurityMoudle ?? ''),
    },
    shows: (row) => [row.carNumber, row.warehouseName, row.acctName],
  }),
  'warehouse.pick': picker<CarRow>({
    title: '仓库列表',
    path: VANS,
    params: () => ({ acctId: root.pickParams.id, inventoryType: root.pickParams.inventoryType, status: 'In Use' }),
    searchModel: 'warehousePickController',
    current: () => root.currentSelectwarehouse,
    none: {},
    shows: (row) => [row.warehouseName],
  }),
  'accnt.address.pick': picker<AddressRow>({
    title: '地址列表',
    path: '/mobile/pick/queryAddr',
    params: () => ({ accntId: root.quoteSelectAcceptAddrAccntId }),
    current: () => root.currentSelectAcceptAddr,
    none: {},
    shows: (row) => [row.detailAddress, joined('/', row.consignee, row.mobilePhone)],
  }),
}
