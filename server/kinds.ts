import type { Attempt } from './attempts.ts'
import type { Employee, Position } from './scope.ts'
import type { Row } from './store.ts'
import type { Trace } from './versions.ts'

/** Every kind of record that the server keeps. A new module adds its own here, with a type where it helps. */
export interface Kinds {
  // The sales organisation
  emp: Employee
  org: Row
  postn: Position

  // Customers of every sort: outlets, KA stores, dealers, KA customers and others, told apart by `acctType`
  account: Row
  /** Shops on the map that the firm does not sell to yet. */
  mapPlace: Row
  /** Delivery addresses; an account names its main one. */
  acctAddress: Row
  /** What an account trades in: brands and categories. */
  acctLov: Row
  /** Sales regions of a dealer. */
  saleRegion: Row
  contact: Row
  /** Business cards that were scanned, and what was made of them. */
  businessCard: Row
  /** Customers of the bank edition. */
  bankAccount: Row
  /** What a dealer is to sell in a month, and how far he has come. */
  target: Row
  /** Of a dealer of the tenant edition: whom invoices are made out to, and what he has deposited. */
  billTitle: Row
  deposit: Row
  /** A contract with a customer, of a category; without one it is with a dealer. */
  agreement: Row
  /** What it is about and what it asks for, told apart by `type`. */
  agreementItem: Row
  /** A customer asks for a loan, and who answers for him. */
  creditApply: Row
  bondsman: Row
  /** Of a store of that edition: how it is fitted out, and what inspections have found. */
  storeDesign: Row
  storeInspection: Row
  /** Somebody who may become a customer. */
  clue: Row
  /** What was planned with a customer or done for him: a call, a visit, a meeting. */
  activity: Row
  opty: Row
  /** Goods offered to a customer at prices of their own. */
  quote: Row
  /** Notes on an account, an opportunity, a service request or a clue. */
  flowUp: Row

  // Goods
  product: Row
  /** What a user has chosen of the products, and what not. */
  personalProduct: Row
  /** A display in a shop, to be shown to customers. */
  caseBase: Row
  /** What is given away beside the goods. */
  promotionItem: Row
  priceList: Row
  priceItem: Row
  /** A dealer's warehouses and vans. */
  carInfo: Row
  /** What a warehouse or van has of a product. */
  carStock: Row

  // Documents, each with the kind of its lines
  /** Sales order of an outlet. */
  order: Row
  orderItem: Row
  /** Direct order of a KA store. */
  directOrder: Row
  directOrderItem: Row
  /** Sale from a van, or goods taken back to it. */
  vanOrder: Row
  vanOrderItem: Row
  /** What an outlet paid, for such an order or for what it owes. */
  receipt: Row
  /** The money of a van's day, found correct. */
  cashCheck: Row
  /** Goods moved between a warehouse and a van, or counted there. */
  stockDocument: Row
  stockDocumentItem: Row
  /** What is expected to be delivered, product by product. */
  forecast: Row
  /** What phones last sent of an order taken offline. */
  phoneOrder: Row & { sent: string }
  /** Where the firm delivers itself. */
  logisticsLine: Row

  /** Passes the goods of a contract on for production. */
  orderNotice: Row
  orderNoticeItem: Row

  /** What a dealer orders from the firm. */
  purchaseOrder: Row
  purchaseOrderItem: Row
  /** What the firm owes a dealer for an activity, and that he may order for. */
  settlement: Row
  /** What a dealer expects to call off. */
  plan: Row
  planItem: Row
  /** Products that are planned again and again. */
  planTemplate: Row
  /** Days on which what a dealer calls off does not count against his credit. */
  creditFreeDays: Row
  /** What the firm has sent to a dealer. */
  shippingOrder: Row
  shippingOrderItem: Row

  /** What the firm settles with a dealer each month: costs of activities, and his account. */
  costStatement: Row
  costStatementItem: Row
  financeStatement: Row
  financeStatementItem: Row
  /** What a dealer reported as sold. */
  sellVolume: Row

  // What was counted at outlets, and at KA stores
  stockItem: Row
  kaStockItem: Row
  /** What a count of stock has changed. */
  stockTrade: Row
  batch: Row
  kaBatch: Row
  /** What was seen there, of several types. */
  collectInfo: Row
  /** What an outlet sold of a product in a period; `uniqueVolumeId` ties together what was sent in one. */
  saleVolume: Row
  /** Purchases, sales and stock of a product in a KA store. */
  kaSaleStorage: Row
  /** What was reported of such a line on a day. */
  kaSaleStorageDay: Row

  // Visits
  visit: Row
  /** Sign-ins and sign-outs of every sort, and leave. */
  attendance: Row
  /** Ties a visit to its attendance records. */
  visitSign: Row
  /** The steps that a visit takes, by account type and channel. */
  visitSet: Row
  visitStepDetail: Row
  /** What was entered for a step. */
  visitData: Row
  /** What a customer held of the firm's products on a visit. */
  inventory: Row
  costApply: Row
  costFeedback: Row
  /** The steps that a report on a cost takes, by what is paid for. */
  costRule: Row
  /** What was entered for such a step. */
  costData: Row
  freezerCheck: Row
  /** A day on which somebody accompanies a colleague on his visits, and who else takes part; `assistedId` ties them. */
  coaching: Row
  coachingParticipant: Row
  /** Audits that somebody wants to make; its `visits` are those to come once he may. */
  visitPlan: Row

  // Approvals
  approvalFlow: Row
  /** The stations of an approval, in order. */
  approvalNode: Row
  /** Decisions made in a flow. */
  approvalFlowRecord: Row

  // Working together
  notice: Row
  message: Row
  feedback: Row
  /** Begins a discussion, of a record or free. */
  forumPost: Row
  forumReply: Row
  /** What somebody has said in a reply; the sound itself is a file. */
  voice: Row
  /** Who may read a post that is not public. */
  forumMember: Row
  workplan: Row
  /** What a customer asks for. */
  service: Row
  /** Repairs and deliveries, told apart by `moduleType`, and the tasks of projects, marked by `attr10`. */
  serviceReg: Row
  serviceProject: Row
  projectMember: Row

  /** Mails with people of a customer. */
  email: Row
  /** Who follows the firm on the messenger, and what was written to and fro. */
  fan: Row
  fanMessage: Row
  /** That somebody has read or liked something. */
  readEvent: Row

  /** What somebody did on a day, what others say of it, and who likes it. */
  dailyReport: Row
  dailyReply: Row
  dailyLike: Row
  knowledge: Row
  /** Questions with their options, and what one person has answered to them. */
  questionnaire: Row
  questionnaireAnswer: Row

  /** A photo of any record; the picture itself is a file. */
  image: Row

  // What clients tell about themselves
  clientLog: Row
  loginLog: Row
  device: Row

  /** Who has changed a record when. */
  trace: Trace
  /** Actions that may come again. */
  attempt: Attempt

  /** The seeders that have run on this data file, and the version of their data. */
  seeded: Row
}

export type Kind = keyof Kinds
