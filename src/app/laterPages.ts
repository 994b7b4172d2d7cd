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
    'html/dealerVisit/dealer.add.product.list': undefined
    'html/dealerVisit/dealer.detail.step.batch': { accntItem: object }
    'html/dealerVisit/dealer.detail.step.cg': { accntItem: object }
    'html/dealerVisit/dealer.detail.step.depot': { accntItem: object }
    'html/dealerVisit/dealer.detail.step.paving': { accntItem: object }
    'html/dealerVisit/dealer.detail.step.sos': { accntItem: object }
    'html/directOrder/direct.order.new': { accntItem: object }
    'html/dot/dot.baidu.map': undefined
    'html/dot/dot.item.new': undefined
    'html/map/list.baidu.maps': undefined
    'html/map/location.baidu.maps': { acctItem: object }
    'html/visit/add.product.list': undefined
    'html/visit/visit.detail.step.batch': { accntItem: object }
    'html/visit/visit.detail.step.cg': { accntItem: object }
    'html/visit/visit.detail.step.depot': { accntItem: object }
    'html/visit/visit.detail.step.paving': { accntItem: object }
    'html/visit/visit.detail.step.psi': { accntItem: object }
    'html/visit/visit.detail.step.sos': { accntItem: object }
  }
}

export {}
