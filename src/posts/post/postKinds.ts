import { areaLocks } from '@/core/members/role/areaLocks'
import { capitalised } from '@/i18n/capitalised'
import { getTypeName } from '@/shell/items/typeName'

/** The kinds of post that reach chosen recipients. The value is also the item type. */
export type PostKind = 'news' | 'idea' | 'handover'

interface PostKindFacts {
  /** The first word of its endpoints: "news/observe/7", "news.json/7". */
  base: 'news' | 'ideas' | 'handover'
  /** Of the list, and the start of the form's: "/news/create/1". */
  path: string
  /** The zub product. */
  product: string
  /** The field of a listing's answer that holds the posts. A detail's has the kind's own name. */
  listField: 'news' | 'ideas' | 'handovers'
  searchType: number
  /** Outside members in this state are barred from the kind, and cannot be mentioned. */
  exclusion: string
  hasLikes: boolean
  hasArchive: boolean
}

export const postKinds: Record<PostKind, PostKindFacts> = {
  news: {
    base: 'news',
    path: '/news',
    product: 'news',
    listField: 'news',
    searchType: 3,
    exclusion: areaLocks.news,
    hasLikes: true,
    hasArchive: true,
  },
  idea: {
    base: 'ideas',
    path: '/ideas',
    product: 'ideas',
    listField: 'ideas',
    searchType: 2,
    exclusion: areaLocks.ideas,
    hasLikes: true,
    hasArchive: false,
  },
  handover: {
    base: 'handover',
    path: '/handovers',
    product: 'handovers',
    listField: 'handovers',
    searchType: 1,
    exclusion: areaLocks.handovers,
    hasLikes: false,
    hasArchive: true,
  },
}

/** What the member's zub calls one post of the kind, or several: "Handover", "Ideas". Reactive. */
export const postKindName = (kind: PostKind, count = 1): string => capitalised(getTypeName(kind, count))
