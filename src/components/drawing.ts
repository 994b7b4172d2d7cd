import { onBeforeUnmount, onMounted, ref, shallowRef, type Ref, type ShallowRef } from 'vue'
import { loadOrReopen } from '@/app/reopen'

interface Drawn {
  resize(): void
  remove(): void
}

interface Drawing<D> {
  drawn: ShallowRef<D | undefined>
  hasFailed: Ref<boolean>
  retry(): Promise<void>
}

/** Draws on the ground by a kit that is loaded only now. It follows the size of the ground, as when the phone is turned. */
export function useDrawing<K, D extends Drawn>(
  ground: Readonly<ShallowRef<HTMLElement | null>>, load: () => Promise<K>, draw: (kit: K, ground: HTMLElement) => D,
): Drawing<D> {
  const drawn = shallowRef<D>()
  const hasFailed = ref(false)
  const watcher = new ResizeObserver(() => drawn.value?.resize())
  let isGone = false

  async function start(): Promise<boolean> {
    hasFailed.value = false
    const kit = await load().catch(() => undefined)
    if (isGone || !ground.value) return true
    if (kit) {
      drawn.value = draw(kit, ground.value)
      watcher.observe(ground.value)
    } else hasFailed.value = true
    return !hasFailed.value
  }
  onMounted(start)
  onBeforeUnmount(() => {
    isGone = true
    watcher.disconnect()
    // Its page still slides out of sight.
    setTimeout(() => drawn.value?.remove(), 300)
  })
  return {
    drawn,
    hasFailed,
    async retry() {
      if (!(await start())) await loadOrReopen(start)
    },
  }
}
