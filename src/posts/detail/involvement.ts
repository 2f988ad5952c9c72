import { user } from '@/core/session/user'
import { userIsInRecipients } from '@/tasks/item/involvement'
import type { PostRecord } from '../post/postRecord'
import type { PostRights } from '../post/postsApi'

const isAuthor = ({ createrID }: PostRecord) => createrID === user.get().ID

const isAddressed = ({ recipients }: PostRecord) =>
  !recipients || recipients.all || userIsInRecipients(recipients)

/** Whether the member hears of the post without asking for it. */
export const isInvolved = (post: PostRecord): boolean =>
  isAddressed(post) || isAuthor(post) || post.roles.some(({ recipientID }) => recipientID === user.get().ID)

/** The rights that apply when the server does not mention them. */
export const usualRights = (post: PostRecord): PostRights => ({
  edit: isAuthor(post) || (post.recipientEdit && isAddressed(post)),
  delete: isAuthor(post),
})
