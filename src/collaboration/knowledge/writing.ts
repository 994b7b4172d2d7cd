import type { FormKind } from '@/records/module'
import { newArticle, SUB_TYPES, TYPES, type Article } from './article'

/** The form of a new article. */
export const writing: FormKind<Article> = {
  menu: 'knowledge',
  record: 'knowledgeItem',
  page: 'html/knowledgebase/knowledge.item.for.new',
  title: '知识文章',
  fresh: newArticle,
  rows: () => [
    { kind: 'text', name: 'title', label: '标题', required: true },
    { kind: 'lov', name: 'type', label: '一级分类', required: true, lovType: TYPES, title: '知识文章一级分类', pickRequired: true },
    { kind: 'lov', name: 'subType', label: '二级分类', lovType: SUB_TYPES, parent: 'type', title: '知识文章二级分类', pickRequired: true },
    { kind: 'textarea', name: 'content', label: '内容', required: true, placeholder: '请填写内容', rowNum: 8 },
  ],
  checks: [
    { field: 'title', text: '标题不能为空.' },
    { field: 'type', text: '分类不能为空.' },
    { field: 'content', text: '内容不能为空.' },
  ],
  save: { path: '/mobile/knowledge/insert', done: '提交成功.', refused: '提交失败：', failed: '系统错误!' },
  actions: () => [],
}
