import { confirm, openActionSheet, showAlert } from '@/app/alert'
import { current_version_number, ROOT } from '@/app/config'
import { reasonOf } from '@/app/helpers'
import type { PageFor } from '@/app/pages'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { exit } from '@/navigation/leave'
import { isWebAddress, openOutside } from '@/platform/browser'
import { NotAvailable } from '@/platform/phone'
import { scanCode } from '@/platform/scanner'
import { setItem, storedBytes } from '@/platform/storage'
import { getId } from '@/services/ids'
import { openDownload, updateVersion } from '@/services/version'
import * as offlineData from './offline/offlineData'

/** A line of the settings screen: it opens a page, or does something. */
interface Entry {
  text: string
  page?: PageFor | PageFor<{ id: string }>
  /** What the page is opened with. */
  data?: () => { id: string }
  run?: () => unknown
  value?: (screen: System) => string
}

interface System {
  systemNavigator: PageStack
  /** Size of the key-value storage in megabytes, when the screen was opened. */
  LEFT_STORAGE: string
}

export function systemController(screen: System): void {
  screen.systemNavigator = createStack()
  screen.LEFT_STORAGE = (storedBytes() / 1024 / 1024).toFixed(2)
}

export const groups: { title: string; entries: Entry[] }[] = [
  {
    title: '账号',
    entries: [
      { text: '切换职位', page: 'html/system/position', value: () => root.user.postn_name },
      { text: '修改密码', page: 'html/system/password' },
      { text: '登录方式', page: 'html/system/login.way' },
      { text: '组织位置', page: 'html/system/system.map' },
    ],
  },
  {
    title: '离线数据',
    entries: [
      { text: '上传离线订单', run: offlineData.uploadAll },
      { text: '下载离线数据', run: offlineData.downloadAll },
      { text: '分类更新数据', page: 'html/system/offLine.data.set' },
      { text: '清空离线数据', run: offlineData.clearAll },
      { text: '删除离线数据表', run: offlineData.dropAll },
    ],
  },
  {
    title: '常用',
    entries: [
      { text: '自定义工作台', page: 'html/system/workspace' },
      { text: '扫一扫', run: scan },
      { text: '主题颜色', run: changeTheme },
    ],
  },
  {
    title: '帮助与反馈',
    entries: [
      { text: '常见问题', page: 'html/system/common.question' },
      // The id is taken once: a feedback that is sent again after a failure is the same one.
      { text: '意见反馈', page: 'html/system/feedback', data: () => ({ id: getId() }) },
      { text: '联系我们', run: help },
      { text: '提交日志', page: 'html/system/log' },
    ],
  },
  {
    title: '关于',
    entries: [
      { text: '检查更新', run: () => updateVersion(true), value: current_version_number },
      { text: '下载安装包', run: openDownload },
      { text: '清除缓存并退出', run: () => confirm(() => void exit(true)), value: ({ LEFT_STORAGE }) => `${LEFT_STORAGE} MB` },
    ],
  },
]

export const open = ({ systemNavigator }: System, { page, data, run }: Entry): unknown =>
  page ? systemNavigator.pushPath(page, data?.()) : run?.()

function help(): void {
  const { support = '未配置' } = ROOT.SETTINGS
  showAlert(`若您对本系统有任何疑问，请联系Quor公司CRM项目组，我们将竭诚为您服务! QQ：${support}`)
}

async function scan(): Promise<void> {
  try {
    const text = await scanCode()
    if (isWebAddress(text)) openOutside(text)
    else showAlert(`扫描结果为：${text}`)
  } catch (error) {
    if (error instanceof NotAvailable) showAlert('只有app支持此功能，请下载app使用！')
    else showAlert(`扫描失败,${reasonOf(error)}`)
  }
}

/** Each with its shade for buttons and texts: white on it can be read, and so can it on white. */
export const THEMES = [
  ['蓝色', '#20A6FC', '#156ea8'],
  ['绿色', 'rgb(100, 195, 166)', '#3b7463'],
  ['黑色', 'black', '#000000'],
  ['红色', 'red', '#cf0000'],
] as const

/** Holds until the app is opened anew. */
function changeTheme(): void {
  openActionSheet('请选择主题', THEMES.map(([name]) => name), (chosen) => {
    const theme = THEMES[chosen]
    if (!theme) return
    const [name, colour, shade] = theme
    setItem('theme', name)
    const { style } = document.documentElement
    style.setProperty('--base-color', colour)
    style.setProperty('--main', shade)
    // The same, thinned.
    style.setProperty('--main-soft', `${shade}1f`)
  })
}
