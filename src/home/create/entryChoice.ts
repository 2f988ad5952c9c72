/*
 * What the sheet for a new entry answers, and the room it may start from.
 */
import type { DeviceFile } from '@/platform/files/camera'

export interface EntryChoice {
  route: string
  files: readonly DeviceFile[]
}

export interface EntryPlace {
  zubID: number
  locationID: number
  name: string
}
