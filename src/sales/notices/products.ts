/*
 * Fills and describes the product lines of an order notice, and removes them. takeFromContract
 * replaces prodList as a whole, addProduct appends a line marked 'new' and removeProduct drops
 * one, each on the notice it is given. Lines with an id are deleted on the server first, those
 * without one only locally. description builds the form for a single line, with rows and checks
 * that follow the kind of the notice.
 */
import { showAlert } from '@/app/alert'
import { passes } from '@/forms/checks'
import type { Row } from '@/forms/row'
import { pick } from '@/pickers/protocol'
import { REMOVE, SAVE, type FormKind, type ModuleForm } from '@/records/module'
import { runAction } from '@/services/action'
import { runQuery } from '@/services/query'
import { isAbroad, kindOf, lacks, type Notice, type NoticeLine } from './notice'

/** Takes the products over from the notice's contract, in place of those it has. */
export async function takeFromContract(notice: Notice): Promise<boolean> {
  const reply = await runQuery<NoticeLine[]>({
    path: '/mobile/orderNoticeProd/contractCodeQueryProd',
    params: { contractCode: notice.contractCode, agrCategoy: kindOf(notice).contract },
    mask: false,
    refused: (reason) => reason,
    failed: '系统错误!',
  })
  // The earlier products stay in place, and false tells the caller that it may ask again.
  if (!reply) return false
  // A contract without products still counts as taken: the list becomes empty and the result is
  // true.
  notice.prodList = reply.result ?? []
  showAlert(notice.prodList.length ? '查询出合同编号所关联的产品信息' : '未查询到相关连得产品信息！')
  return true
}

export async function addProduct({ record: notice, recordNavigator }: ModuleForm<Notice>): Promise<void> {
  const product = await pick('tesmo.pick.prod', recordNavigator, { currentSelectProd: undefined })
  // The mark 'new' and the missing id are what the notice's checks recognise an added line by.
  // Null and undefined both leave the list alone.
  if (product) notice.prodList = [...(notice.prodList ?? []), { orderId: notice.id, prodId: product.id, prodName: product.prodName, dataOperationType: 'new' }]
}

export async function removeProduct(notice: Notice, line: NoticeLine): Promise<void> {
  const { id } = line
  // The server doesn't know what was only just added.
  if (id && !(await runAction({ method: 'GET', path: '/mobile/orderNoticeProd/deleteById', body: { id }, ...REMOVE }))) return
  // Lines without an id are compared as objects, since the same product may have been added twice
  // with equal contents. The caller must therefore pass the line out of prodList itself, not a
  // copy.
  notice.prodList = notice.prodList?.filter((other) => (id ? other.id !== id : other !== line))
}

const name: Row<NoticeLine> = { kind: 'show', name: 'prodName', label: '产品名称', required: true }
const comments = { kind: 'textarea', name: 'prodComments', label: '产品详细说明', rowNum: 3 } as const

/**
 * The checks in description come from kindOf(notice).needed and not from the required flags here,
 * so both have to be changed together.
 */
const DOMESTIC: Row<NoticeLine>[] = [
  name,
  { kind: 'text', name: 'specs', label: '规格', required: true },
  { kind: 'number', name: 'ridgepoleNum', label: '栋数', required: true, whole: true },
  { kind: 'number', name: 'area', label: '面积', required: true },
  { ...comments, required: true },
]
const INTERNATIONAL: Row<NoticeLine>[] = [
  name,
  { kind: 'text', name: 'prodOrderNo', label: '生产令号', required: true },
  { kind: 'text', name: 'specs', label: '规格' },
  { kind: 'text', name: 'buildNo', label: '建筑体号' },
  { kind: 'text', name: 'prodUnit', label: '单位' },
  { kind: 'text', name: 'prodNum', label: '数量' },
  comments,
]

/** The description of one product. That of a notice which isn't stored yet stays with the notice, and is sent with it. */
export function description(notice: Notice, isStored: boolean): FormKind<NoticeLine> {
  // Uses the same lacks as the checks of the notice, so a line that passes here has its needed
  // fields there too.
  const checks = kindOf(notice).needed.map(({ field, text }) => ({ field, text, wrong: (line: NoticeLine) => lacks(line, field) }))
  return {
    menu: 'orderNotice',
    record: 'orderNoticeProdItem',
    page: 'html/orderNotice/orderNoticeProdDepict',
    title: '产品描述',
    fresh: () => ({}),
    rows: () => (isAbroad(notice) ? INTERNATIONAL : DOMESTIC),
    checks,
    save: { ...SAVE, path: '/mobile/orderNoticeProd/update' },
    remove: { ...REMOVE, path: '/mobile/orderNoticeProd/deleteById' },
    // For a notice not yet stored, saving sends nothing: the form is left once the checks pass,
    // and stays open otherwise.
    actions: (form) => [isStored ? form.saves('保存') : { text: '保存', run: () => passes(form.record, checks) && form.leave() }],
  }
}
