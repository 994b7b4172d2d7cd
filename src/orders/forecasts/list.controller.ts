import { createStack, type PageStack } from '@/app/stack'
import { pickDate } from '@/components/fields/pickDate'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { pageInfo, type PageInfo } from '@/services/page'
import type { ForecastGroup } from './forecasts'

/** The forecasts by day; the form and what was forecast lie on its stack. */
export interface ForecastList extends ListScreen {
  forecastPageInfo: PageInfo<ForecastGroup>
  forecastGroup: ForecastGroup | undefined
  forecastNavigator: PageStack
  chooseDelivery(): void
}

export function directForecastListController(screen: ForecastList): void {
  screen.forecastNavigator = createStack()
  screen.forecastPageInfo = pageInfo('/mobile/directForecast/queryDirectForecast', { deliveryDate: '' })
  BasicListController(screen, {
    currentDataVar: 'forecastPageInfo',
    currentItemDataVar: 'forecastGroup',
    currentsearchModel: 'directForecastList',
    ItemPagePath: 'html/directForecast/direct.forecast.item',
    newItemPath: 'html/directForecast/direct.forecast.new',
  })
  const load = screen.initData
  screen.initData = () => {
    screen.forecastPageInfo.params.securityModel = screen.security
    load()
  }
  screen.chooseDelivery = () => void pickDate({}, (deliveryDate) => screen.narrow({ deliveryDate }))
  screen.initData()
  // Whoever opens the module wants to forecast.
  screen.newItemPage(screen.forecastNavigator)
}
