import { h } from 'vue'
import ChoiceList from '@/components/ChoiceList.vue'
import { createPopover } from '@/platform/dialogs'
import type { Choice } from '@/pickers/protocol'

/** Offers the entries at the foot of the screen; `chosen` gets the code. */
export function choose(entries: readonly Choice[], code: string | undefined, chosen: (code: string) => void): void {
  const popover = createPopover(
    () => [
      h('h2', { class: 'section-title' }, '请选择'),
      h(ChoiceList<string>, {
        items: entries.map(({ val, name }) => ({ item: val, text: name, current: val === code })),
        choose(val) {
          popover.hide()
          chosen(val)
        },
      }),
    ],
    true,
  )
  popover.show()
}
