import { showAlert } from '@/app/alert'
import { root } from '@/app/state'
import { LoadDefaultSetting } from '@/navigation/menus'
import { setItem } from '@/platform/storage'
import type { MenuItem } from '@/services/auth'

export const KINDS = [
  { type: 'fun', text: '快捷新建' },
  { type: 'report', text: '报表' },
  { type: 'menu', text: '功能' },
] as const

export interface Workspace {
  /** What the user may see, with his choice of what he does see. */
  items: MenuItem[]
  functiontype: (typeof KINDS)[number]['type']
  save(): void
  restore(): void
}

export function workspaceController(screen: Workspace): void {
  screen.functiontype = 'fun'
  screen.items = offered().map((item) => ({ ...item, display: choiceOf(item) }))
  screen.save = () => {
    setItem('Quor_workspace_json_string', JSON.stringify(screen.items))
    LoadDefaultSetting()
    showAlert('保存成功!')
  }
  screen.restore = () => {
    screen.items = offered()
  }
}

/** The menu as the server shows it. What the server hides is nobody's to switch on. */
const offered = (): MenuItem[] =>
  root.user.list.filter(({ menuSource, display }) => menuSource === 'QZ_APP' && display === 'Y').map((item) => ({ ...item }))

const choiceOf = ({ name, display }: MenuItem) => root.WORKSPACE_ITEMS.find((item) => item.name === name)?.display ?? display
