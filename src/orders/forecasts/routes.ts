import { screen, type Routes } from '@/app/pages'
import type { SmallClassRow } from '@/pickers/rows'

declare module '@/app/pages' {
  interface Pages {
    'html/directForecast/direct.forecast.new': undefined
    'html/directForecast/direct.forecast.item': undefined
  }
}

declare module '@/pickers/protocol' {
  interface Pickers {
    'html/directForecast/select.product.type': Opens<SmallClassRow | null, 'currentSelectOrderTypeSmall', never, { descLogisBill: string }>
  }
}

export const routes: Routes = {
  'html/directForecast/direct.forecast.list': () => import('./list.vue'),
  'html/directForecast/direct.forecast.new': () => import('./form.vue'),
  'html/directForecast/direct.forecast.item': () => import('./detail.vue'),
  'html/directForecast/select.product.type': screen(() => import('@/pickers/Pick.vue'), { name: 'select.product.type' }),
}
