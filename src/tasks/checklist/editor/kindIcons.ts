import { ClipboardCheck, Gauge, Heading, MapPin, SquareCheck } from '@lucide/vue'
import type { Component } from 'vue'
import type { QuestType } from '../records'

export const kindIcons: Record<QuestType, Component> = {
  quest: SquareCheck,
  checkpoint: MapPin,
  status: ClipboardCheck,
  measurement: Gauge,
  headline: Heading,
}
