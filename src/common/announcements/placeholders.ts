import { textOnOneLine } from '@/ui/markup/inert'
import type { AnnouncedItem } from './announcementRecord'

const TEASER_LENGTH = 200

/** What an announcement says by itself, where its author has written nothing else. */
export function placeholdersOf(item: Pick<AnnouncedItem, 'title' | 'text' | 'currentVersion'>) {
  const { title, text } = item.currentVersion ?? item
  const plain = textOnOneLine(text ?? '')
  return {
    title: title ?? '',
    teaser: plain.length > TEASER_LENGTH ? `${plain.slice(0, TEASER_LENGTH)}...` : plain,
  }
}
