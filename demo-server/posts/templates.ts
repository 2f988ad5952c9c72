/*
 * Gives each kind of post its templates. The content of a template is an ordinary post of type
 * "TEMPLATE", kept in the same store and told apart by isHidden, while the record in the template
 * store points to it by itemType and itemID. hostKind registers the functions through which such a
 * post is found, removed and asked for its last change.
 */
import type { PostKind } from '@/posts/post/postKinds'
import { GROUP, USER, ZUB } from '../hotel/ids'
import { TEMPLATE_CATEGORIES } from '../reference/categories'
import type { Demo } from '../state'
import { audience } from '../tasks/task'
import { hoursAgo } from '../tasks/seed/sketch'
import { templateHostsOf } from '../templates/hosts'
import { addTemplate } from '../templates/store'
import { withHandoverChecklist } from './seed/handoverChecklist'
import { addPost, findPost, isHidden, postsOf, removePost, type NewPost } from './store'

function hostKind(demo: Demo, kind: PostKind): void {
  // Yields the post only if it is hidden. Without this check, remove called with the ID of a
  // published post would delete that post.
  const hidden = (ID: number) => [findPost(demo, kind, ID)].find((post) => post && isHidden(post))
  templateHostsOf(demo).set(kind, {
    area: `${kind}Template`,
    find(itemID) {
      const post = hidden(itemID)
      return post && { ID: post.ID, zubID: post.zubID, title: post.title, categoryID: post.categoryID }
    },
    remove(itemID) {
      const post = hidden(itemID)
      if (post) removePost(demo, post)
    },
    // The key arrives as text and the posts are stored under numbers. A post that was never edited
    // gives undefined, not its createTime.
    lastChange: (key) => findPost(demo, kind, Number(key))?.updateHistory.at(-1)?.createTime,
    // One entry for each published post of the member, so a template used twice appears twice, and
    // a post written without one gives null.
    usedBy: (userID) =>
      postsOf(demo, kind)
        .filter((post) => post.createrID === userID && !isHidden(post))
        .map(({ templateID }) => templateID),
  })
}

type Sketch = Pick<NewPost, 'kind' | 'title' | 'text' | 'recipients' | 'tags' | 'checklistID' | 'poolID'> & {
  name: string
  description: string
  options?: Record<string, unknown>
}

const sketches = (demo: Demo): Sketch[] => [
  {
    kind: 'news',
    name: 'Menu of the week',
    description: 'For the staff restaurant, every Monday',
    title: 'What the staff restaurant cooks this week',
    text: '<p>From Monday to Friday, between 11:30 and 14:00:</p><ul><li>Monday:</li><li>Tuesday:</li><li>Wednesday:</li><li>Thursday:</li><li>Friday:</li></ul>',
    tags: 'food',
    recipients: audience([], [GROUP.frontOffice, GROUP.housekeeping, GROUP.maintenance]),
    options: { deactivateType: 'datetime', deactivateTime: 5 },
  },
  {
    kind: 'idea',
    name: 'Idea for guests',
    description: 'What the guest notices, and what it costs',
    title: '',
    text: '<p><b>What would be better for our guests?</b></p><p></p><p><b>What does it take?</b></p><p></p>',
  },
  {
    kind: 'handover',
    name: 'Front desk, end of shift',
    description: 'Arrivals, open bills, keys and lost property',
    title: 'Front desk handover',
    text: '<p><b>Arrivals still to come:</b></p><p></p><p><b>Open bills:</b></p><p></p><p><b>Keys and lost property:</b></p><p></p>',
    recipients: audience([], [GROUP.frontOffice]),
    ...withHandoverChecklist(demo),
  },
]

/** What the posts' forms can start from. */
export function hostPostTemplates(demo: Demo): void {
  for (const kind of ['news', 'idea', 'handover'] as const) hostKind(demo, kind)
  for (const { name, description, options = {}, ...content } of sketches(demo)) {
    const common = { zubID: ZUB.city, createTime: hoursAgo(24 * 60) }
    // createrID and type come last, so no sketch can turn its template into a visible post. The
    // creation time lies 24 * 60 = 1440 hours back, which is 60 days.
    const item = addPost(demo, { ...common, ...content, createrID: USER.manager, type: 'TEMPLATE' })
    addTemplate(demo, {
      ...common,
      itemType: content.kind,
      itemID: item.ID,
      ownerID: USER.manager,
      isDraft: false,
      title: name,
      description,
      options,
      categoryID: TEMPLATE_CATEGORIES[content.kind][0] + 1,
    })
  }
}
