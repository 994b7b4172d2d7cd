import { FileText, ThumbsUp, type LucideIcon } from 'lucide-vue-next'
import { h, type FunctionalComponent } from 'vue'
import './signs.css'

const sign = (icon: LucideIcon, text: string) => h('span', { class: 'small-sign' }, [text, h(icon, { size: 20 })])

/** Readers of an article, the present one included. */
export const VisitorNumber: FunctionalComponent<{ total?: number | string }> = ({ total }) =>
  sign(FileText, `${(Number(total) || 0) + 1}人阅读`)
VisitorNumber.props = ['total']

export const LikeNumber: FunctionalComponent<{ likes: number }> = ({ likes }) => (likes > 0 ? sign(ThumbsUp, `${likes}人点赞`) : null)
LikeNumber.props = ['likes']
