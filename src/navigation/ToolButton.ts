import { ArrowLeft, Plus, ScanLine, type LucideIcon } from 'lucide-vue-next'
import { h, type FunctionalComponent } from 'vue'
import { homepageNavigator } from './container'

interface Button {
  icon: LucideIcon
  text: string
  run?: () => void
}

/** Buttons for toolbars. Those without an action of their own leave it to the screen. */
const BUTTONS = {
  myscanner: { icon: ScanLine, text: '扫一扫' },
  mybackbutton: { icon: ArrowLeft, text: '返\u00a0回', run: () => homepageNavigator.resetToPage() },
  mypoppagebutton: { icon: ArrowLeft, text: '返\u00a0回', run: () => homepageNavigator.popPage() },
  mynewbutton: { icon: Plus, text: '新\u00a0建' },
} satisfies Record<string, Button>

export const ToolButton: FunctionalComponent<{ name: keyof typeof BUTTONS }, { tap: [] }> = ({ name }, { emit }) => {
  const { icon, text, run = () => emit('tap') }: Button = BUTTONS[name]
  return h('button', { class: 'tool column', onClick: run }, [h(icon, { size: 20 }), text])
}
ToolButton.props = ['name']
ToolButton.emits = ['tap']
