import type { Call } from './call.ts'
import type { Row } from './store.ts'

/** Where the sound of replies lies. It is for those who may read them, and no picture. */
export const VOICES = 'voice/'

/** Posts that are not public are for their author and the people he lets in. */
export const mayReadPost = (post: Row, { store, user }: Pick<Call, 'store' | 'user'>): boolean =>
  post.publicFlg === 'Y' || post.createdBy === user.id || Boolean(store.get('forumMember', `${post.id}-${user.id}`))
