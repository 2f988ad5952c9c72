import { t } from '@/i18n/lang'
import { likesOf, readsOf, votesOf, type Deeds, type PeopleItem, type ReadChanges } from './peopleFacts'

interface Kind {
  deedsOf: (item: PeopleItem, view: { answer?: number; readChanges: ReadChanges }) => Deeds
  limit: number
  /** The names of the two tabs, for a list that also shows those who have not, so that they can be reminded. */
  tabs?: () => { done: string; open: string }
}

export type PeopleKind = 'liker' | 'reader' | 'votes' | 'voted' | 'reminder'

export const peopleKinds: Record<PeopleKind, Kind> = {
  liker: { deedsOf: likesOf, limit: 500 },
  reader: { deedsOf: (item) => readsOf(item, 0), limit: 500 },
  votes: { deedsOf: (item, { answer }) => votesOf(item, answer), limit: 9999 },
  voted: {
    deedsOf: (item) => votesOf(item),
    limit: 9999,
    tabs: () => ({ done: t('Voted', 'poll'), open: t('Not voted', 'poll') }),
  },
  reminder: {
    deedsOf: (item, { readChanges }) => readsOf(item, readChanges),
    limit: 500,
    tabs: () => ({ done: t('Read', 'ideas'), open: t('Unread', 'ideas') }),
  },
}
