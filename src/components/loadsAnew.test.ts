import { expect, test, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import { emit } from '@/app/events'
import { measureClock } from '@/services/clock'
import { SEEN } from './keys'
import { loadsAnew } from './loadsAnew'

vi.mock('@/services/clock', () => ({ measureClock: vi.fn(async () => true) }))

test('what is in doubt is loaded once, when it is seen and the server answers', async () => {
  const [load, isSeen] = [vi.fn(), ref(false)]
  const app = createApp({ setup: () => (loadsAnew(load), () => undefined) })
  app.provide(SEEN, () => isSeen.value).mount(document.createElement('div'))
  emit('answered')
  emit('outdated')
  emit('answered')
  expect([load.mock.calls.length, vi.mocked(measureClock).mock.calls.length]).toEqual([0, 0])
  isSeen.value = true
  await nextTick()
  expect([load.mock.calls.length, vi.mocked(measureClock).mock.calls.length]).toEqual([0, 1])
  emit('answered')
  emit('answered')
  expect(load).toHaveBeenCalledOnce()
  app.unmount()
})
