import {
  BarChart3, Compass, FileText, JapaneseYen, LifeBuoy, LoaderCircle, MessageCircleMore, Phone, PhoneCall, RotateCw,
  ThumbsUp, Users, type LucideIcon,
} from 'lucide-vue-next'
import { h, type FunctionalComponent } from 'vue'
import './signs.css'

const TILES = {
  myiconaccnt: ['#43C9A7', Users],
  myiconopty: ['#FF5F64', JapaneseYen],
  myiconservice: ['#FFAC18', LifeBuoy],
  myiconccye: ['#0769AD', JapaneseYen],
  myiconatten: ['#E48632', Compass],
  myiconsaleSee: ['#0769AD', PhoneCall],
  myicontask: ['#0769AD', FileText],
  myiconapp: ['#3498DB', Users],
  myiconvisit: ['#3498DB', Phone],
  myiconrpt: ['#B88DE8', BarChart3],
  myiconmsg: ['#27B4EB', MessageCircleMore],
} satisfies Record<string, [background: string, icon: LucideIcon]>

/** The coloured tile of a module. */
export const IconTile: FunctionalComponent<{ name: keyof typeof TILES }> = ({ name }) => {
  const [background, icon] = TILES[name]
  return h('span', { class: 'onsicon', style: { background } }, h(icon, { size: 34 }))
}
IconTile.props = ['name']

const sign = (icon: LucideIcon, text = '', props = {}) => h('span', { class: 'small-sign' }, [text, h(icon, { size: 20, ...props })])

/** Readers of an article, the present one included. */
export const VisitorNumber: FunctionalComponent<{ total?: number | string }> = ({ total }) =>
  sign(FileText, `${(Number(total) || 0) + 1}人阅读`)
VisitorNumber.props = ['total']

export const LikeNumber: FunctionalComponent<{ likes: number }> = ({ likes }) => (likes > 0 ? sign(ThumbsUp, `${likes}人点赞`) : null)
LikeNumber.props = ['likes']

/** Beside a message: it is on its way, or did not get there. */
export const Waiting = () => sign(LoaderCircle, '', { class: 'turning' })
export const SendFail = () => sign(RotateCw, '', { color: '#FF3B30' })

export const DefaultAddr = () => h('button', { class: 'default-addr' }, '点击设置我的默认区域.')
