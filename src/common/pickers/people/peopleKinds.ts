import { t } from '@/i18n/lang'
import { likesOf, readsOf, votesOf, type Deeds, type PeopleItem, type ReadChanges } from './peopleFacts'

interface Kind {
  deedsOf: (item: PeopleItem, view: { answer?: number; readChanges: ReadChanges }) => Deeds
  /** The names of the two tabs, for a list that also shows those who have not, so that they can be reminded. */
  tabs?: () => { done: string; open: string }
}

export type PeopleKind = 'liker' | 'reader' | 'votes' | 'voted' | 'reminder'

export const peopleKinds: Record<PeopleKind, Kind> = {
  liker: { deedsOf: likesOf },
  reader: { deedsOf: (item) => readsOf(item, 0) },
  votes: { deedsOf: (item, { answer }) => votesOf(item, answer) },
  voted: {
    deedsOf: (item) => votesOf(item),
    tabs: () => ({ done: t('Voted', 'poll'), open: t('Not voted', 'poll') }),
  },
  reminder: {
    deedsOf: (item, { readChanges }) => readsOf(item, readChanges),
    tabs: () => ({ done: t('Read', 'ideas'), open: t('Unread', 'ideas') }),
  },
}
