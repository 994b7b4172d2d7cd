/*
 * Describes the order notice module: its list, its form for domestic and international orders, its
 * checks and its actions. When a form opens, goodsOf attaches takeGoods and hasGoods to it; both
 * share the contract number last asked for and the request made for it. Leaving the number field
 * or changing the customer calls takeGoods, which fills prodList of the same notice that the rows
 * edit, the checks read and the save sends. Saving a new notice first waits for hasGoods. The rows
 * read takeGoods from the form, so opened must have run before them.
 */
import { isEmpty, isPhoneNumber } from '@/app/helpers'
import { root } from '@/app/state'
import type { Check } from '@/forms/checks'
import type { Row } from '@/forms/row'
import { returnTo } from '@/navigation/menus'
import { lovPick } from '@/pickers/lovPick'
import { pickCustomer } from '@/pickers/customer'
import { pick } from '@/pickers/protocol'
import { REMOVE, SAVE, type ModuleForm, type RecordModule } from '@/records/module'
import { getId } from '@/services/ids'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { codeOf, isAbroad, kindOf, KINDS, lacks, type Notice } from './notice'
import { addProduct, takeFromContract } from './products'

interface Form extends ModuleForm<Notice> {
  /** Takes the goods of the contract, once its number has changed. */
  takeGoods(): Promise<boolean> | undefined
  /** Waits for them, and asks again for what could not be had. False where that fails too; the user knows. */
  hasGoods(): Promise<boolean>
}

/**
 * Keeps its state in a closure, one for each opened form. The number found at opening counts as
 * already asked for, so a stored notice keeps its products until the number differs.
 */
function goodsOf(notice: Notice): Pick<Form, 'takeGoods' | 'hasGoods'> {
  let asked = notice.contractCode
  let taking: Promise<boolean> | undefined
  function takeGoods() {
    const code = notice.contractCode
    // Only a number that was changed: the products may have been described meanwhile.
    if (code === asked) return taking
    asked = code
    // An emptied number needs no request and counts as taken.
    taking = isEmpty(code) ? Promise.resolve(true) : takeFromContract(notice).then((areTaken) => {
      // Forgetting the number lets the next call ask again after a failure. If another number was
      // asked for meanwhile, asked belongs to that later request and stays.
      if (!areTaken && asked === code) asked = undefined
      return areTaken
    })
    return taking
  }
  // With no request so far there is nothing to wait for. Otherwise takeGoods returns the pending
  // or finished request for the same number, or starts a second one if the first failed. After 'A'
  // failed, for example, asked is undefined, so 'A' is asked for once more.
  return { takeGoods, hasGoods: async () => !taking || takeGoods()! }
}

/** Another customer has other contracts. That of a stored notice is settled. */
function leaveCustomer({ record, isNew, takeGoods }: Form): void {
  // For a stored notice isNew is false, and Object.assign ignores a false source, so only the
  // opportunity is cleared.
  Object.assign(record, { optyId: '', optyCode: '', optyName: '', optyAddr: '' }, isNew && { contractCode: '', prodList: [] })
  // On a new notice the number is now '', which takeGoods records without a request. On a stored
  // one an unchanged number makes this call do nothing new.
  void takeGoods()
}

/**
 * The picker's answer has three cases: undefined leaves the record as it was, null empties the
 * salesman with his post and organisation, and an employee replaces them.
 */
async function chooseSalesman({ record, recordNavigator }: Form): Promise<void> {
  const salesman = await pick('employee.pick', recordNavigator, { currentSelectEmp: record.saleMenId })
  if (salesman === undefined) return
  const { id: saleMenId = '', name: saleMenName = '', tel: saleMenTel = '', postnId = '', postnName: postn = '', orgId = '', orgName: org = '' } = salesman ?? {}
  Object.assign(record, { saleMenId, saleMenName, saleMenTel, postnId, postn, orgId, org })
}

async function chooseOpportunity(form: Form): Promise<void> {
  const { record, recordNavigator } = form
  const opportunity = await pick('opty.pick', recordNavigator, { currentSelectOpty: record.optyId })
  if (opportunity === undefined) return
  // This must come before the assignment below: it compares with the old customer, and
  // leaveCustomer blanks the very opportunity fields that are filled next. With acctId 'C1', an
  // opportunity of 'C2' also empties the contract of a new notice; with no customer yet, nothing
  // is dropped.
  if (!isEmpty(record.acctId) && opportunity && record.acctId !== opportunity.accntId) leaveCustomer(form)
  // The customer is renamed from accnt and accntId to acctName and acctId. A null answer empties
  // the customer along with the opportunity.
  const { id: optyId = '', optyCode = '', accnt: acctName = '', accntId: acctId = '', optyName = '', optyAddr = '' } = opportunity ?? {}
  Object.assign(record, { optyId, optyCode, acctName, acctId, optyName, optyAddr })
}

const numbers = (form: Form): Row<Notice>[] => [
  { kind: 'text', name: 'orderNoticeId', label: '下单通知书编号', required: true, visible: () => !form.isNew },
  { kind: 'text', name: 'contractCode', label: '合同编号', required: true, readOnly: () => !form.isNew, blur: form.takeGoods },
]

const salesman = (form: Form): Row<Notice>[] => [
  { kind: 'pick', name: 'saleMenName', label: '业务员', required: true, pick: () => chooseSalesman(form) },
  { kind: 'text', name: 'saleMenTel', label: '业务员电话', required: true, inputmode: 'tel' },
]

/**
 * The const assertion keeps kind a literal, so that rows built by spreading this still fit the Row
 * type.
 */
const chosen = { kind: 'lov', pickRequired: true, placeholder: '请选择' } as const
const day = { kind: 'date', xday: true, placeholder: '请选择' } as const

/** A value of the list, or one that is typed. */
const chosenOrTyped = (form: Form, name: 'wallThickness' | 'door', label: string, lovType: string): Row<Notice> => ({
  kind: 'text', name, label, placeholder: '请选择',
  // The values are looked up when the function is called, so a list loaded after the rows were
  // built is still found. A type that root.lov lacks gives an empty list.
  choose: () => lovPick('lov', form.recordNavigator, () => root.lov[lovType] ?? [], label, form.record, name, undefined, true),
})

const international = (form: Form): Row<Notice>[] => [
  ...numbers(form),
  { kind: 'lov', name: 'contractType', label: '合同类型', lovType: 'AGR_CATEGORY', pickRequired: true },
  {
    kind: 'pick', name: 'acctName', label: '客户名称', required: true,
    // Here the customer is picked directly, whereas in the domestic form chooseOpportunity brings
    // him along.
    pick: (notice) => pickCustomer(notice, ['acctId', 'acctName'], form.recordNavigator, () => leaveCustomer(form)),
  },
  ...salesman(form),
  { kind: 'show', name: 'optyName', label: '商机名称' },
  { kind: 'date', name: 'deliveryDt', label: '交货时间', xday: true },
  { kind: 'text', name: 'deliverySite', label: '交货地点' },
  { kind: 'text', name: 'installDemand', label: '交货要求' },
  { kind: 'text', name: 'org', label: '所属区域' },
  { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
]

const domestic = (form: Form): Row<Notice>[] => [
  ...numbers(form),
  { kind: 'text', name: 'sceneChareName', label: '现场负责人', required: true },
  { kind: 'text', name: 'sceneChareTel', label: '现场负责人电话', required: true, inputmode: 'tel' },
  ...salesman(form),
  { kind: 'pick', name: 'optyCode', label: '商机编号', required: true, pick: () => chooseOpportunity(form) },
  { kind: 'text', name: 'acctName', label: '客户名称', required: true },
  { kind: 'show', name: 'optyName', label: '商机名称' },
  { kind: 'show', name: 'optyAddr', label: '商机地址' },
  { ...chosen, name: 'serviceType', label: '业务类型', lovType: 'BUSINESS_TYPE' },
  { ...chosen, name: 'placeOrderType', label: '下单类型', lovType: 'PLACE_ORDER_TYPE' },
  { ...day, name: 'approachDt', label: '进场时间' },
  { ...day, name: 'completedDt', label: '完工时间' },
  { kind: 'text', name: 'org', label: '所属区域' },
  chosenOrTyped(form, 'wallThickness', '墙板厚', 'WALL_THICKNESS_TYPE'),
  chosenOrTyped(form, 'door', '门', 'DOOR_COLOR'),
  { kind: 'text', name: 'doorMaterial', label: '门材质' },
  { ...chosen, name: 'windowType', label: '窗户类型', lovType: 'WINDOW_TYPE' },
  { kind: 'text', name: 'windowParts', label: '窗户配件' },
  { ...chosen, name: 'roofTile', label: '屋面瓦', lovType: 'ROOF_TILE_TYPE' },
  { kind: 'text', name: 'outsourceType', label: '外包项' },
  { kind: 'text', name: 'otherParts', label: '其他配件' },
  { ...chosen, name: 'approachCondition', label: '进场条件', lovType: 'APPROACH_CONDITION' },
  { ...chosen, name: 'baseType', label: '基础类型', lovType: 'BASE_TYPE' },
  { ...chosen, name: 'electricityUsage', label: '用电情况', lovType: 'ELECTRICITY_TYPE' },
  { kind: 'textarea', name: 'approachOther', label: '进场条件及其他说明', rowNum: 3 },
]

const phone = (field: 'sceneChareTel' | 'saleMenTel', whose: string): Check<Notice> => ({
  field, wrong: (notice) => isPhoneNumber(notice[field]), text: `${whose}电话号码格式错误，请输入正确的11位手机号码!`,
})
/**
 * Turns a check into one that passes for international notices. A check without a wrong of its own
 * gets the empty test on its field here, so it must name a field.
 */
const atHome = (check: Check<Notice>): Check<Notice> => ({ ...check, wrong: (notice) => !isAbroad(notice) && (check.wrong?.(notice) ?? isEmpty(notice[check.field!])) })

/**
 * What the descriptions of added products lack; those of a contract come as they are. Once the notice has a number, the
 * server must have taken a description: what was only typed counts as little as nothing.
 */
function undescribed(notice: Notice) {
  // A line counts as added if it has no id or is still marked 'new'. A missing prodList gives no
  // added lines; the check for products deals with that case.
  const added = notice.prodList?.filter(({ id, dataOperationType }) => !id || dataOperationType === 'new') ?? []
  const { needed } = kindOf(notice)
  // The order of needed decides what is reported, not the order of the lines: if the first line
  // lacks the second field and the second line lacks the first field, the first field is named.
  // The fallback to needed[0] reports an added line of a numbered notice even when all its fields
  // are filled.
  return needed.find(({ field }) => added.some((line) => lacks(line, field))) ?? (notice.orderNoticeId && added.length ? needed[0] : undefined)
}

/** A stored notice goes back to its list; after a new one that begins anew. */
function saves(form: Form) {
  if (!form.isNew) return form.saves('保存')
  const save = form.does({
    ...SAVE,
    text: '保存',
    main: true,
    path: notices.save.path,
    // Kept for every attempt: where an answer is lost there is still only one notice.
    body: (notice) => Object.assign(notice, { id: notice.id || getId() }),
    // Without this a second save from the same form would be possible after the notice was stored.
    then: () => returnTo('orderNotice'),
  })
  return {
    ...save,
    // The number of the contract may have been corrected last.
    async run() {
      // The body is the notice itself, so the request for its products has to end before save.run.
      // Where hasGoods answers false, nothing is saved and the form stays as it is.
      showWaitModal()
      const isComplete = await form.hasGoods()
      hideWaitModal()
      if (isComplete) await save.run()
    },
  }
}

export const notices: RecordModule<Notice> = {
  menu: 'orderNotice',
  record: 'orderNoticeItem',
  page: 'html/orderNotice/orderNoticeItem',
  list: {
    path: '/mobile/orderNotice/queryByExamplePage',
    searchModel: 'orderNoticeList',
    // The menu item's first view decides whose notices are shown; there is no choice.
    get views() {
      // Being a getter, this reads currentMenu when the views are asked for, not when the module
      // loads. Without a security mode in the menu it falls back to 'my'.
      return [{ value: '下单通知书', security: root.currentMenu?.securityMenuList?.[0]?.securityMode ?? 'my', orderNum: 1 }]
    },
    tabs: { texts: Object.values(KINDS).map(({ tab }) => tab), param: 'orderNoticeType' },
    lines: (row) => [
      `客户名称：${row.acctName ?? ''}`,
      `合同编号：${row.contractCode ?? ''}`,
      { text: `下单通知书编号:${row.orderNoticeId ?? ''}`, tone: 'bad', name: true },
    ],
    // The filter of the list holds the text of a tab, which codeOf turns into the type that a new
    // notice starts with.
    create: ({ records, openNew }) => openNew({ orderNoticeType: codeOf(records.params.orderNoticeType) }),
  },
  title: (notice) => `${kindOf(notice).tab}详情`,
  fresh: () => ({ orderNoticeType: 'Domestic Order' }),
  opened(form) {
    const { record } = form
    // The record must be the one the form edits, because the closure reads contractCode from it
    // and writes prodList to it.
    Object.assign(form, goodsOf(record))
    // A type that is not the text of a tab needs no translation, and such a record keeps its
    // status untouched too.
    if (!Object.values(KINDS).some(({ tab }) => tab === record.orderNoticeType)) return
    // A notice that was committed stays so.
    Object.assign(record, { orderNoticeType: codeOf(record.orderNoticeType), orderStatus: record.orderStatus || 'New' })
  },
  // The cast relies on opened having added the two functions. Any type that isAbroad does not
  // accept gets the domestic rows.
  rows: (form) => (isAbroad(form.record) ? international : domestic)(form as Form),
  checks: [
    { field: 'contractCode', text: '请填写合同编号!' },
    atHome({ field: 'sceneChareName', text: '请输入现场负责人姓名!' }),
    atHome(phone('sceneChareTel', '现场负责人')),
    { field: 'acctName', wrong: (notice) => isAbroad(notice) && isEmpty(notice.acctName), text: '请选择客户!' },
    { field: 'saleMenName', text: '请选择业务员姓名!' },
    phone('saleMenTel', '业务员'),
    { wrong: ({ prodList }) => isEmpty(prodList), text: '请添加产品!' },
    { wrong: (notice) => Boolean(undescribed(notice)), text: (notice) => `请填写新增产品描述信息-${undescribed(notice)!.name}!` },
  ],
  save: { ...SAVE, path: '/mobile/orderNotice/upsert' },
  remove: { ...REMOVE, path: '/mobile/orderNotice/deleteById' },
  actions: (form) => [
    form.removes(),
    form.does({
      text: '提交', disabled: form.isNew, path: '/mobile/orderNotice/orderCommitUpdate',
      done: '提交成功!', refused: '提交失败：', failed: '系统错误!', then: () => returnTo('orderNotice'),
    }),
    { text: '添加产品', run: () => addProduct(form) },
    saves(form as Form),
  ],
}
