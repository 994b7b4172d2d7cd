/*
 * Checks that typed text survives becoming markup, being shown by the browser and being edited
 * again.
 */
import { expect, test } from 'vitest'
import { hasTags, toMarkup, toTyped } from './typed'

// The last text already contains entities: `toTyped` must undo "&amp;" last, or "&lt;" would turn
// into "<".
test.each(['a<b 且 c>d', '<b>不是粗体</b>', 'R&D &lt; &amp;lt;'])('%s is shown and edited as it was typed', (typed) => {
  const markup = toMarkup(typed)
  const shown = document.createElement('p')
  shown.innerHTML = markup
  expect([shown.textContent, toTyped(markup), hasTags(markup)]).toEqual([typed, typed, false])
})
