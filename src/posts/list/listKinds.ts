/*
 * Holds one fixed entry per kind of post, from which the list controller and the filter fields
 * take their icon, texts, sort orders and settings names. The record type demands an entry for
 * every kind, so a new kind does not compile without one.
 */
import { ClipboardList, Lightbulb, Newspaper, type IconNode } from 'lucide'
import { t } from '@/i18n/lang'
import type { PeriodForm } from '@/shell/list/filters/period'
import type { PostKind } from '../post/postKinds'

interface PostListKind {
  icon: IconNode
  /** The settings module of its saved filters, and that of its list style. */
  module: 'news' | 'ideas' | 'handovers'
  styleModule: string
  /** The category of its texts. */
  texts: 'news' | 'ideas' | 'handover'
  /**
   * Used by both the list and its period field, which have to agree on the form.
   */
  periodForm: PeriodForm
  sorts: readonly string[]
  /**
   * A function, so that the text is looked up when it is needed and not while the module loads.
   */
  searchCaption: () => string
  emptyTitle: () => string
}

/**
 * Common to all kinds; each entry spreads these into an array of its own and appends its extras.
 */
const sorts = ['lastAction', 'createTimeDesc', 'createTimeAsc', 'comments']

/** What makes the lists of the three kinds differ, besides `postKinds`. */
export const postLists: Record<PostKind, PostListKind> = {
  news: {
    icon: Newspaper,
    module: 'news',
    styleModule: 'newsList',
    texts: 'news',
    periodForm: 'date',
    sorts: [...sorts, 'unreadFirst', 'rating'],
    searchCaption: () => t('Search', 'news'),
    emptyTitle: () => t('No news yet', 'news'),
  },
  idea: {
    icon: Lightbulb,
    module: 'ideas',
    styleModule: 'ideaList',
    texts: 'ideas',
    periodForm: 'date',
    sorts: [...sorts, 'state'],
    searchCaption: () => t('Search', 'ideas'),
    emptyTitle: () => t('No ideas yet', 'ideas'),
  },
  handover: {
    icon: ClipboardList,
    module: 'handovers',
    styleModule: 'handoverList',
    texts: 'handover',
    periodForm: 'seconds',
    sorts: [...sorts, 'unreadFirst'],
    searchCaption: () => t('Search', 'handover'),
    emptyTitle: () => t('Nothing handed over yet', 'handover'),
  },
}
