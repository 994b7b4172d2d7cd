import type { Page } from 'playwright-core'
import { signIn as signInAtServer } from '../../server/test.client.ts'
import type { Row } from '../../server/store.ts'
import { signIn, type World } from '../world.ts'
import { gauge, longestPause, median, ms, report } from './measure.ts'

const SLOWED = 4
const LINES = 200
const STORE = 'KS-104'
/** What a thumb doesn't notice. */
const AT_ONCE = '100 ms'

/** A direct order of 200 lines at a store that is offered a thousand products. */
export async function orders(world: World): Promise<void> {
  await placeOrder(world)
  const { page } = await world.device({ size: 'small' })
  await signIn(page, world.url, 'WANGFANG')
  await page.getByRole('button', { name: '直营订单' }).click()
  await page.locator('.row').first().waitFor()
  await (await gauge(page)).slow(SLOWED)

  const open = () => untilPainted(page, '.row', '.order-sums')
  const openGoods = () => untilPainted(page, '.action-bar .button:nth-child(2)', '.typed-count')
  // What is measured is the second time: the code of the pages is on the phone by then.
  await open()
  await openGoods()
  await goBack(page)
  await goBack(page)

  report(`an order of ${LINES} lines opened`, ms(await open()))
  report('    longest pause while the rest is drawn', ms(await longestPause(page)))
  const step = () => untilPainted(page, '[aria-label="增加"]', '.order-sums dd:last-child')
  report('  a step of a count, with the total', ms(await typical(step)), AT_ONCE)
  report('  its 1,000 products opened', ms(await openGoods()))
  report('    longest pause while the rest is drawn', ms(await longestPause(page)))
  const count = (line: number) => `.row-block:first-child > :nth-child(${line + 1}) .keypad-input`
  const type = async (line: number) => {
    await page.locator(count(line)).first().click()
    return untilPainted(page, `.keypad button:nth-child(${(line % 8) + 2})`, count(line))
  }
  report('  a key typed in a count', ms(await typical(type)), AT_ONCE)
  await page.getByRole('button', { name: /^大类/ }).click()
  await page.locator('.row', { hasText: '保鲜' }).waitFor()
  report('  another class of products', ms(await untilPainted(page, '.row:last-child', '.row-block .row-text')))
}

async function placeOrder({ server }: World): Promise<void> {
  const user = await signInAtServer(server, 'WANGFANG')
  const { result } = await user.get<Row[]>('/qz/product/queryByProdPage', { dotId: STORE, shipDate: '2030-01-01' })
  const orderItemList = result.slice(0, LINES).map(({ prodId, prodCode, prodName, abbreviation, basePrice: price, unitList }) => {
    const [big, small] = unitList as { unitName: string; transferCount: number }[]
    return {
      id: `BENCH-${String(prodId)}`, prodId, prodCode, prodName, abbreviation, price, orderQty: big!.transferCount, afterAmount: Number(price) * big!.transferCount,
      prodUnit: big!.unitName, transfer: big!.transferCount, prodSubUnit: small!.unitName, subTransfer: small!.transferCount,
    }
  })
  await user.post('/mobile/directOrder/insert', {
    id: 'BENCH', acctId: STORE, acctType: 'KAStore', shipDate: '2030-01-01', orderNum: '01', status: 'New',
    orderType: 'Ordinary Order', orderTypeVal: '普通订单', orderMainType: 'Ordinary Order', orderItemList,
  })
}

/** Milliseconds from a tap until the watched element is there with another text, and painted. Both are the first of their kind within reach. */
const untilPainted = (page: Page, tapped: string, watched: string): Promise<number> =>
  page.evaluate(
    async ([tapped, watched]) => {
      const frame = () => new Promise((resolve) => requestAnimationFrame(resolve))
      const find = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)].find((one) => !one.closest('[inert]'))
      const before = find(watched)?.textContent
      const began = performance.now()
      find(tapped)!.click()
      while ((find(watched)?.textContent ?? before) === before) {
        if (performance.now() > began + 30_000) throw new Error(`${tapped} changes nothing in ${watched}`)
        await frame()
      }
      // The frame that shows it has to end first.
      await new Promise((resolve) => setTimeout(resolve))
      return performance.now() - began
    },
    [tapped, watched] as const,
  )

const goBack = async (page: Page) => {
  await page.getByRole('button', { name: '返回' }).last().click()
  // The arrow takes one tap a second.
  await page.waitForTimeout(1000)
}

/** The middle of several, so that one hiccup of the machine says nothing. */
async function typical(measure: (run: number) => Promise<number>): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < 9; run++) times.push(await measure(run))
  return median(times)
}
