/*
 * Checks that the spellings of a path lead to one entry, and that a second screen for it is
 * refused.
 */
import { expect, test } from 'vitest'
import { findPage, registerPages, screen } from './pages'

const load = () => Promise.resolve({ default: {} })
registerPages({ 'html/dot/dot': load, 'html/DMS/dot/dot.html': screen(load, { variant: 'dealer' }) })

test.each([
  ['html/dot/dot', { load }],
  ['html/dot/dot.html', { load }],
  ['./html/dot/dot.html', { load }],
  ['/html/DMS/dot/dot', { load, props: { variant: 'dealer' } }],
  ['html/dot/dot.item', undefined],
])('%s', (path, page) => expect(findPage(path)).toEqual(page))

// Relies on the registration above: the table belongs to the module, and this spelling normalises
// to html/dot/dot.
test('a path belongs to one screen', () => {
  expect(() => registerPages({ './html/dot/dot.html': load })).toThrow('html/dot/dot')
})
