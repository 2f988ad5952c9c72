/*
 * Holds what a label means in one routine while it is edited: a switch, credits and a checklist
 * for each condition. routineDraftOf fills this draft from the stored label, setSwitches changes
 * its switches as the label's role demands, and conditionsToWire turns it back into the server's
 * form. In the stored form a condition has no switch of its own; being there at all means that it
 * is on.
 */
import type { LabelCondition, LabelRole } from '@/common/housekeeping/setup/labelRecord'
import type { SettingCondition } from '@/common/housekeeping/status/statuses'
import { isRecord, toNumber } from '@/lib/wire'
import type { WireChecklist } from '@/tasks/checklist/wire'
import type { RoomTypeKind } from './roomTypes'

export interface ConditionDraft {
  isOn: boolean
  /** As typed. */
  credits: number | null
  /** 0 for none. */
  checklistID: number
  checklist?: WireChecklist
}

/** What a label means in one routine. */
export type RoutineDraft = Record<SettingCondition, ConditionDraft>

/**
 * A condition that is missing here keeps its switch, which is not the same as false.
 */
export type Switches = Partial<Record<SettingCondition, boolean>>

export const ROOM_CONDITIONS: readonly SettingCondition[] = ['checkin', 'stay', 'checkout']
const CONDITIONS: readonly SettingCondition[] = [...ROOM_CONDITIONS, 'commonArea']

/**
 * Conditions that a role does not name are left to the user; "greenOption" prescribes nothing.
 */
const ROLE_RULES: Record<LabelRole, Switches> = {
  refresh: { stay: false },
  linenChange: { checkin: false },
  earlyCheckin: { stay: false },
  lateCheckout: { checkin: false, stay: false, checkout: true },
  critical: { stay: false, checkout: true },
  rush: { checkout: true },
  interval: { checkin: false, stay: true, checkout: false },
  greenOption: {},
}

/** Sets these switches, and then those that the role prescribes. */
export function setSwitches(routine: RoutineDraft, switches: Switches, role: LabelRole | undefined): void {
  // The role is spread last and so wins: { stay: true } with "lateCheckout" ends with stay off and
  // checkout on. Without a role nothing is added.
  const wanted = { ...switches, ...(role && ROLE_RULES[role]) }
  // Changes the given routine in place. The fallback must be ?? because false is a wish to switch
  // off, and || would ignore it.
  for (const condition of CONDITIONS) routine[condition].isOn = wanted[condition] ?? routine[condition].isOn
}

/** A label stores its checklists as the server sent them. */
export const storedChecklist = (value: unknown): WireChecklist | undefined =>
  isRecord(value) ? value : undefined

export function routineDraftOf(stored: Partial<Record<string, LabelCondition>> = {}): RoutineDraft {
  // A condition without a stored entry is still given a full draft, switched off, so that all four
  // can be relied on to exist.
  const read = (condition: SettingCondition): ConditionDraft => ({
    isOn: Boolean(stored[condition]),
    credits: toNumber(stored[condition]?.credits),
    checklistID: toNumber(stored[condition]?.checklistID),
    checklist: storedChecklist(stored[condition]?.checklist),
  })
  return {
    checkin: read('checkin'),
    stay: read('stay'),
    checkout: read('checkout'),
    commonArea: read('commonArea'),
  }
}

export function conditionsToWire(
  routine: RoutineDraft,
  kind: RoomTypeKind | undefined,
): Record<string, LabelCondition> {
  // For rooms, a condition that is off is left out, which routineDraftOf reads back as off. Common
  // areas send their one condition and assets all four, both without a look at the switch.
  const sent = {
    rooms: ROOM_CONDITIONS.filter((condition) => routine[condition].isOn),
    commonAreas: ['commonArea'] as const,
    assets: CONDITIONS,
  }
  // A draft without a kind is sent as one for rooms. The checklist itself is not sent, only its
  // ID, where 0 becomes the string "0".
  return Object.fromEntries(
    sent[kind ?? 'rooms'].map((settingCondition) => {
      const { credits, checklistID } = routine[settingCondition]
      return [
        settingCondition,
        {
          settingCondition,
          credits,
          checklistID: checklistID || '0',
        },
      ]
    }),
  )
}
