/*
 * Gives each quest type its icon; a new type does not compile without one.
 */
import { ClipboardCheck, Gauge, Heading, MapPin, SquareCheck, type IconNode } from 'lucide'
import type { QuestType } from '../records'

export const kindIcons: Record<QuestType, IconNode> = {
  quest: SquareCheck,
  checkpoint: MapPin,
  status: ClipboardCheck,
  measurement: Gauge,
  headline: Heading,
}
