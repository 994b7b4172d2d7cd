/*
 * Mounts drawn templates in a real Vue app and compares the resulting HTML, so that Vue's escaping
 * is tested along with the template's own choice of elements and attributes.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { template } from './template'

function show(markup: string, item: object): string {
  const place = document.createElement('div')
  const draw = template(markup)
  createApp(() => draw({ state: { item } })).mount(place)
  // Vue renders an `undefined` child as an empty comment node; these are removed so that an
  // element left out leaves no trace in the comparison.
  return place.innerHTML.replace(/<!--.*?-->/g, '')
}

test.each<[string, string, object, string]>([
  ['texts, filters and classes', '<b class="tag {{item.kind}}">{{ item.price | cny }} 元</b>', { kind: 'good', price: 5 }, '<b class="tag good">￥5.00 元</b>'],
  ['a condition', '<i data-if="item.a">a</i><i data-if="!item.a">b</i>', { a: 1 }, '<i>a</i>'],
  ['an unfilled place', '<p>{{replace3}}</p>', {}, '<p></p>'],
  ['values are text', '{{item.name}}', { name: '<img src=x onerror=alert(1)>{{1+1}}' }, '&lt;img src=x onerror=alert(1)&gt;{{1+1}}'],
  ['scripts, frames and styles', 'ok<script>x</script><style>p{}</style><svg><text>x</text></svg><iframe srcdoc="x"></iframe>', {}, 'ok'],
  ['handlers and addresses', '<p onclick="x()" style="position:fixed" id="app" is="x">ok</p>', {}, '<p>ok</p>'],
  ['elements that lead on', '<a href="javascript:x()">go</a><form action="//x"><input autofocus onfocus="x()"></form><img src="//x/?{{item.id}}">', { id: 1 }, 'go'],
])('%s', (_case, markup, item, html) => {
  expect(show(markup, item)).toBe(html)
})

test('a value that a filter chokes on leaves the rest of the row', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  // `save()` fails while drawing and shows as nothing, while the text after it remains. The
  // unreadable expression below already throws when the template is built, before there is any
  // row.
  expect(show('<p>{{ item.n | autoSubstr:1 }}{{ save() }}ok</p>', { n: 12 })).toMatch(/ok<\/p>$/)
  expect(() => template('{{ item. }}')).toThrow()
})
