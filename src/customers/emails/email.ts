import type { PageStack } from '@/app/stack'
import { viewRows } from '@/records/view'

/** A mail to or from one of a customer's people, as the server has recorded it. */
export interface Email {
  id: string
  subject?: string
  /** Markup of whoever wrote it. */
  content?: string
  priority?: string
  sendDate?: string
  contactsName?: string
  empContact?: string
  toAddr?: string
  fromAddr?: string
  hasAttach?: string
  type?: string
}

export interface EmailList {
  incomingEmailItem: Email
  incomingEmailNavigator: PageStack
}

export const ROWS = viewRows<Email>([
  { title: '邮件详情' },
  ['主题', 'subject'],
  ['邮件内容：', 'content', { starred: true }],
  ['重要性', 'priority', { lov: 'ACCNT_EMAIL_PRIORITY', starred: true }],
  ['发送日期', 'sendDate'],
  ['联系人姓名', 'contactsName'],
  ['员工姓名', 'empContact'],
  ['接收人', 'toAddr'],
  ['发送人', 'fromAddr'],
  ['是否包含附件', 'hasAttach'],
  ['收发类型', 'type', { lov: 'ACCNT_EMAIL_TYPE', starred: true }],
])
