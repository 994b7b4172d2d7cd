import { root } from '@/app/state'
import type { GoodsLine } from './lines'

const collator = new Intl.Collator('zh')

/** Goods by their short names, and behind them those without one. Only one sales centre is used to it; others keep the server's order. */
export function inOrder<G extends GoodsLine>(goods: readonly G[]): G[] {
  if (root.user.marketingCenterType !== 'NormalSalesCenter') return [...goods]
  const named = goods.filter(({ abbreviation }) => abbreviation)
  const others = goods.filter(({ abbreviation }) => !abbreviation)
  return [
    ...named.sort((one, other) => collator.compare(one.abbreviation!, other.abbreviation!)),
    ...others.sort((one, other) => collator.compare(one.prodName ?? '', other.prodName ?? '')),
  ]
}
