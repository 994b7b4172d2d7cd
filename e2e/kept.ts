import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { take, type Step } from './lost.ts'
import { signIn, type useWorld } from './world.ts'

/** What rows get, by their labels: a text, a date, Y or N, what is chosen (level by level where there are several), or nothing. */
type Values = Record<string, string | string[]>

/** A form that is filled, saved, opened anew from the server, changed and looked at again. */
interface Form {
  /** From the home screen to the form. */
  open: Step[]
  /** What is entered each time. */
  values: Values[]
  save: Step[]
  /** From the home screen to what was saved. */
  find: Step[]
  /** What else has to be as it was entered last. */
  also?: (page: Page) => Promise<unknown>
}

const FIELD = 'input, textarea, [role=switch], button.field, span.field:not(:has(input, textarea, [role=switch]))'

/** The latest field with this label: that of a form's row, or one that stands by itself. */
async function fieldOf(page: Page, label: string): Promise<Locator> {
  const row = page.locator('.form-row:visible').filter({ has: page.locator('.mytitle').getByText(label, { exact: true }) }).last()
  const alone = page.getByLabel(label, { exact: true }).last()
  await row.or(alone).last().waitFor()
  return (await row.count()) ? row.locator(FIELD).first() : alone
}

const kindOf = (field: Locator) => field.evaluate((element) =>
  element.matches('input, textarea') ? 'typed' : element.matches('[role=switch]') ? 'switched' : 'chosen')

async function read(field: Locator): Promise<string> {
  switch (await kindOf(field)) {
    case 'typed': {
      const text = await field.inputValue()
      // Amounts of money are written out.
      return text.startsWith('￥') ? String(Number(text.replace(/[￥,]/g, ''))) : text
    }
    case 'switched': return (await field.getAttribute('aria-checked')) === 'true' ? 'Y' : 'N'
    case 'chosen': {
      if (await field.locator('.placeholder').count()) return ''
      // Some dates tell how far they are.
      return (await field.innerText()).replace(/^(\d{4}-\d\d-\d\d)\(.+$/, '$1')
    }
  }
}

async function choose(page: Page, value: string | string[]): Promise<void> {
  const date = /^(\d{4})-(\d\d)-(\d\d)$/.exec(String(value))
  if (!date) {
    for (const name of [value || '不选择'].flat()) await page.locator('.stacked').last().getByText(name, { exact: true }).last().click()
    return
  }
  // The wheels turn while they are being looked at.
  for (const [at, unit] of ['年', '月', '日'].entries()) {
    await page.getByRole('option', { name: date[at + 1]! + unit, exact: true }).dispatchEvent('click')
  }
  await page.getByRole('button', { name: '确定' }).last().click()
}

export async function enter(page: Page, values: Values): Promise<void> {
  for (const [label, value] of Object.entries(values)) {
    const field = await fieldOf(page, label)
    const kind = await kindOf(field)
    if (kind === 'typed') await field.fill(String(value))
    else if ((await read(field)) !== [value].flat().join('/')) {
      await field.click()
      if (kind === 'chosen') await choose(page, value)
    }
  }
}

/** Saves each of the contents, and finds it again as it was entered, together with what stayed from those before. */
export async function keeps(page: Page, name: string, { open, values, save, find, also }: Form): Promise<void> {
  const entered: Values = {}
  await take(page, ...open)
  for (const changes of values) {
    await enter(page, changes)
    Object.assign(entered, changes)
    await take(page, ...save)
    await page.getByRole('status').filter({ hasText: '成功' }).waitFor()
    await page.reload()
    await take(page, ...find)
    for (const [label, value] of Object.entries(entered)) {
      const field = await fieldOf(page, label)
      await expect.poll(() => read(field), { message: `${name}: ${label}` }).toBe([value].flat().join('/'))
    }
  }
  await also?.(page)
  await page.reload()
}

/** A test for each user, who signs in once. */
export function keepsForms(world: ReturnType<typeof useWorld>, users: Record<string, Record<string, Form>>): void {
  test.each(Object.entries(users))('%s finds what he has entered as he has entered it', async (user, forms) => {
    const { page } = await world.device({ size: 'small' })
    await signIn(page, world.url, user)
    for (const [name, form] of Object.entries(forms)) await keeps(page, name, form)
  })
}
