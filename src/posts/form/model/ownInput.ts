import type { PostForm } from './postForm'

const FIELDS = ['title', 'recipientList', 'tags', 'categoryName', 'additionalReaders'] as const

type Filling = Partial<PostForm>

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/**
 * What the member has entered so far, as opposed to what the `former` template has, and the next one leaves open. The
 * zub's default template may arrive after the member has begun: it gives way altogether, so for that `next` is empty.
 */
export function ownInput(form: PostForm, former: Filling, next: Filling): Filling {
  const kept = FIELDS.filter(
    (name) => form[name]?.length && !isSame(form[name], former[name]) && !next[name]?.length,
  )
  return Object.fromEntries(kept.map((name) => [name, form[name]]))
}
