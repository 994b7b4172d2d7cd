import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { nextSecond, readText, signIn, useWorld } from './world.ts'

/** A button of this name or, with # before it, a tab; the first one that contains such a text; a field, with what is typed there. */
export type Step = string | RegExp | [field: string, text: string] | ((page: Page) => Promise<unknown>)

/** Something that is saved though the answer gets lost, and saved again with other content. */
interface Saving {
  /** From the home screen to the form, with what is entered first. */
  open: Step[]
  /** What is changed before the second try. */
  then?: Step[]
  save: Step[]
  /** Ending of the path whose answer gets lost. */
  path: string
  /** From where the second try leads to where the record shows. */
  after?: Step[]
  /** The way there from the home screen. */
  find: Step[]
  /** What is there once, and what is not. */
  shows: string | ((page: Page) => Locator)
  not?: string
}

export async function take(page: Page, ...steps: Step[]): Promise<void> {
  let last = ''
  for (const step of steps) {
    if (typeof step === 'function') await step(page)
    else if (Array.isArray(step)) await page.getByRole('textbox', { name: step[0] }).last().fill(step[1])
    else {
      // Two taps on one button within a second are one.
      if (last === String(step)) await nextSecond(page)
      last = String(step)
      const control = page.getByRole(last.startsWith('#') ? 'tab' : 'button', { name: typeof step === 'string' ? step.replace('#', '') : step, exact: true })
      await (typeof step === 'string' ? control.last() : control.first()).click()
    }
  }
}

/** The next request to a path does what it asks for, and its answer gets lost. Were it cut off by the server, the browser would send it again by itself. */
export const loseAnswer = async (page: Page, path: string): Promise<{ isLost: Promise<void> }> => {
  let done = () => {}
  const isLost = new Promise<void>((resolve) => (done = resolve))
  await page.route((url) => url.pathname.endsWith(path), async (route) => {
    await route.fetch()
    await route.abort()
    done()
  }, { times: 1 })
  return { isLost }
}

/** Everything that can be read, also in fields. */
const read = (page: Page) => page.evaluate(() => {
  const fields = [...document.querySelectorAll<HTMLInputElement>('input, textarea')].filter((field) => field.checkVisibility())
  return [document.body.innerText, ...fields.map(({ value }) => value)].join('\n')
})

export const shows = (page: Page, what: Saving['shows'], name = '') =>
  expect.poll(async () => (typeof what === 'string' ? (await read(page)).split(what).length - 1 : what(page).count()), { message: name }).toBe(1)

/** A test for each user, who signs in once. */
export function savesTwice(world: ReturnType<typeof useWorld>, users: Record<string, Record<string, Saving>>): void {
  test.each(Object.entries(users))('%s corrects what he has saved without an answer, and it is there once', async (user, savings) => {
    const { page } = await world.device({ size: 'small' })
    const isRight = async (name: string, { shows: what, not }: Saving) => {
      await shows(page, what, name)
      if (not) expect(await read(page), name).not.toContain(not)
    }
    await signIn(page, world.url, user)
    for (const [name, saving] of Object.entries(savings)) {
      const { open, then = [], save, path, after = [], find } = saving
      await take(page, ...open)
      const { isLost } = await loseAnswer(page, path)
      await take(page, ...save)
      await isLost
      await nextSecond(page)
      await take(page, ...then)
      const reply = page.waitForResponse((response) => new URL(response.url()).pathname.endsWith(path))
      await take(page, ...save)
      expect(await (await reply).json(), name).toMatchObject({ success: true })
      await take(page, ...after)
      await isRight(name, saving)
      await page.reload()
      await take(page, ...find)
      await isRight(name, saving)
      await page.reload()
    }
  })
}

/** The first row with such a text, known later by its number. */
export function firstRow(text: RegExp) {
  let number = ''
  const row = (page: Page, ...texts: string[]) => texts.reduce((found, hasText) => found.filter({ hasText }), page.locator('.row:visible', { hasText: number }))
  const open = async (page: Page) => {
    const first = page.getByRole('button', { name: text }).first()
    number = /[A-Z]{2}\d+/.exec(await readText(first))![0]
    await first.click()
  }
  return { open, row, again: (page: Page) => row(page).click() }
}
