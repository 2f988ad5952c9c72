import { shallowReactive } from 'vue'
import { absenceOf, type Absence } from '@/core/http/meansNotFound'
import { detached } from '@/lib/detached'
import { untilAnswered } from '@/lib/useRetries'
import { assetManagementApi } from './assetManagementApi'

const names = shallowReactive(new Map<number, string>())
const absences = shallowReactive(new Map<number, Absence>())
const asked = new Set<number>()

async function read(ID: number): Promise<void> {
  try {
    names.set(ID, (await assetManagementApi.getAssetDetail(ID)).name)
  } catch (failure) {
    const absence = absenceOf(failure)
    if (!absence) throw failure
    absences.set(ID, absence)
  }
}

/** The names of assets of which only the ID is at hand, as in a checklist's readings. */
export const assetNames = {
  /** Reactive; an unknown name is asked for. */
  get(ID: number | null): string | undefined {
    if (!ID) return undefined
    if (!names.has(ID) && !asked.has(ID)) {
      asked.add(ID)
      detached(() => void untilAnswered(() => read(ID)))
    }
    return names.get(ID)
  },
  /** Why an asset has no name for this member. Reactive. */
  absence: (ID: number | null): Absence | undefined => absences.get(ID ?? 0),
  set: (ID: number, name: string): void => void names.set(ID, name),
}
