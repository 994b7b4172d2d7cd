/*
 * Collects the browser's policy messages from the console: none may appear in normal use, one
 * after an inline script is added, and another after a foreign frame.
 */
import { expect, test } from 'vitest'
import { openWorld, signIn } from './world.ts'

test('the pages keep to what the server allows them, and a script that slips in does not run', async () => {
  const world = await openWorld()
  try {
    const { page } = await world.device()
    const refused: string[] = []
    page.on('console', (message) => message.text().includes('Content Security Policy') && refused.push(message.text()))
    await signIn(page, world.url, 'ZHANGWEI')
    await page.locator('.grid button').first().waitFor()
    expect(refused).toEqual([])
    await page.evaluate(() => document.body.append(Object.assign(document.createElement('script'), { textContent: 'document.title = "taken"' })))
    await expect.poll(() => refused).toHaveLength(1)
    expect(await page.title()).not.toBe('taken')
    await page.evaluate(() => document.body.append(Object.assign(document.createElement('iframe'), { src: 'http://sign.example/' })))
    // The newest message must name the frame rule, as the script's refusal is already in the list.
    await expect.poll(() => refused.at(-1)).toContain('frame-src')
  } finally {
    await world.close()
  }
})
