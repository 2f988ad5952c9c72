/*
 * Gives each answer state its tone and, except for `unset`, an icon; the quest menu falls back to
 * an icon of its own there.
 */
import { Check, CircleDashed, Ellipsis, Minus, TriangleAlert, type IconNode } from 'lucide'
import type { Tone } from '@/ui/theme/tone'
import type { ResponseState } from '../../records'

export const stateLooks: Record<ResponseState, { tone: Tone; icon?: IconNode }> = {
  unset: { tone: 'neutral' },
  process: { tone: 'info', icon: Ellipsis },
  done: { tone: 'success', icon: Check },
  problem: { tone: 'danger', icon: TriangleAlert },
  skipped: { tone: 'neutral', icon: Minus },
  partial: { tone: 'warning', icon: CircleDashed },
}
