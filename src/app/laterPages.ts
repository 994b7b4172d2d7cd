/**
 * Pages that screens open already and that are still to be built: until then they say so. Whoever builds
 * one moves its line to the routes of its area.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/accnt/qixinbao/qixinbao': undefined
    'html/common/card.result': undefined
    'html/common/flow.up': undefined
    'html/contact/contact.item': undefined
    'html/cost/add.cost': undefined
    'html/dealerVisit/dealer.detail.step.batch': { accntItem: object }
    'html/dealerVisit/dealer.detail.step.depot': { accntItem: object }
    'html/directOrder/direct.order.new': { accntItem: object }
    'html/DMS/dot/batch.item': { accntItem: object; record: object }
    'html/DMS/dot/sales.item': { accntItem: object; record: object }
    'html/DMS/dot/stock.history': undefined
    'html/DMS/dot/stock.item': { accntItem: object; record: object }
    'html/dot/batch.item': { accntItem: object; record: object }
    'html/dot/dot.baidu.map': undefined
    'html/dot/sales.item': { accntItem: object; record: object }
    'html/dot/stock.history': undefined
    'html/dot/stock.item': { accntItem: object; record: object }
    'html/kaStore/batch.item': { accntItem: object; record: object }
    'html/map/list.baidu.maps': undefined
    'html/visit/add.batch': { accntItem: object }
    'html/visit/add.depot': { accntItem: object }
    'html/visit/add.sales': { accntItem: object }
    'html/visit/visit.detail.step.batch': { accntItem: object }
    'html/visit/visit.detail.step.depot': { accntItem: object }
  }
}

export {}
