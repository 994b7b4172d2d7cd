import { createApp, defineComponent, h } from 'vue'
import { expect, test } from 'vitest'
import { registerPages } from '@/app/pages'
import { createStack } from '@/app/stack'
import PageHost from './PageHost.vue'
import PageStack from './PageStack.vue'

test('a page that fails as it opens leaves those below it as they are', async () => {
  const stack = createStack()
  const list = defineComponent(() => () => [h('input'), h(PageStack, { stack })])
  const order = defineComponent({ setup: () => { throw new Error('no id') } })
  registerPages({ 'test/list': { component: list }, 'test/order': () => Promise.resolve({ default: order }) })
  const place = document.createElement('div')
  const app = createApp(PageHost, { path: 'test/list' })
  app.config.errorHandler = app.config.warnHandler = () => undefined
  app.mount(place)
  stack.pushPath('test/order')
  await expect.poll(() => place.textContent).toContain('页面加载失败')
  expect(place.querySelector('input')).toBeTruthy()
  expect(place.querySelector('[aria-label=返回]')).toBeTruthy()
  app.unmount()
})
