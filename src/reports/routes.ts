/*
 * Maps page paths to what loads each page. An entry is either a function importing a Vue
 * component, a call of reportOf around a function that fetches one report definition, or a call of
 * screen that hands the shared ranked component its report prop. The report modules are reached
 * through import() and not through static imports, from which only types and the two wrappers
 * come.
 */
import { screen, type Routes } from '@/app/pages'
import type { Chosen, OrderQuery } from './direct'
import { reportOf } from './pages'

/**
 * Declaration merging adds these paths to the Pages interface for the type checker alone; nothing
 * of it runs. A path typed undefined takes no parameters, while the two detail pages need the
 * fields of OrderQuery and of Chosen together.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/form/form.list': undefined
    'html/report/gotoproductSalesL': undefined
    'html/report/gotoproductSalesT': undefined
    'html/report/optyTop10Report': undefined
    'html/report/gotoShopReport': undefined
    'html/report/salesForcastItem': undefined
    'html/form/store.direct.detail': OrderQuery & Chosen
    'html/form/product.order.detail': OrderQuery & Chosen
  }
}

/**
 * More than one route uses each of these loaders. Calling one again is cheap, because import() of
 * a module that is already loaded resolves to the same module.
 */
const direct = () => import('./direct')
const ranked = () => import('./cards/ranked.vue')
const outlets = () => import('./outlets')
const own = () => import('./own')
const rates = () => import('./rates')
const sales = () => import('./sales')

/**
 * A wrapped function awaits its module first and then takes one export from it: 'html/form/form12'
 * ends at topProducts of sales. The three ranking pages share one component and differ only in the
 * report prop.
 */
export const routes: Routes = {
  'html/form/form.list': () => import('./list.vue'),
  'html/form/form1': reportOf(async () => (await outlets()).byType),
  'html/form/form2': reportOf(async () => (await outlets()).coverage),
  'html/form/form3': reportOf(async () => (await outlets()).byProvince),
  'html/form/form4': reportOf(async () => (await own()).located),
  'html/form/form5': reportOf(async () => (await own()).covered),
  'html/form/form6': reportOf(async () => (await own()).achieved),
  'html/form/form7': reportOf(async () => (await own()).lastOrders),
  'html/form/form8': reportOf(async () => (await own()).bestOutlets),
  'html/form/form9': reportOf(async () => (await own()).ordersOfDay),
  'html/form/form10': reportOf(async () => (await own()).activeOutlets),
  'html/form/form11': reportOf(async () => (await rates()).audits),
  'html/form/form12': reportOf(async () => (await sales()).topProducts),
  'html/form/form13': reportOf(async () => (await sales()).topOrgs),
  'html/form/form14': reportOf(async () => (await sales()).topPeople),
  'html/form/form15': reportOf(async () => (await sales()).topDealers),
  'html/form/form16': reportOf(async () => (await sales()).topStores),
  'html/form/form17': reportOf(async () => (await sales()).storeVolume),
  'html/form/form18': reportOf(async () => (await sales()).productVolume),
  'html/form/form19': reportOf(async () => (await sales()).lastSales),
  'html/form/reach.rate': reportOf(async () => (await rates()).visitsOfOrg),
  'html/form/visit.cj.result': () => import('./visits.vue'),
  'html/form/store.direct.count': reportOf(async () => (await direct()).storeOrders),
  'html/form/store.direct.detail': reportOf(async () => (await direct()).ordersOfStore),
  'html/form/product.order.count': reportOf(async () => (await direct()).productOrders),
  'html/form/product.order.detail': reportOf(async () => (await direct()).ordersOfProduct),
  'html/form/prediction': reportOf(async () => (await direct()).forecasts),
  'html/form/order.amount.count': reportOf(async () => (await direct()).orderAmounts),
  'html/report/reportList': () => import('./cards/crmList.vue'),
  'html/report/gotoproductSalesL': screen(ranked, { report: 'lastMonth' }),
  'html/report/gotoproductSalesT': screen(ranked, { report: 'thisMonth' }),
  'html/report/optyTop10Report': screen(ranked, { report: 'opportunities' }),
  'html/report/gotoShopReport': () => import('./cards/performance.vue'),
  'html/report/salesForcastItem': () => import('./cards/month.vue'),
  'html/report/chart.demo': () => import('./cards/demo.vue'),
}
