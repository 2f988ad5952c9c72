import { shallowReactive } from 'vue'
import { assetManagementApi } from './assetManagementApi'

const names = shallowReactive(new Map<number, string>())
const asked = new Set<number>()

function load(ID: number): void {
  asked.add(ID)
  assetManagementApi.getAssetDetail(ID).then(
    ({ name }) => names.set(ID, name),
    // The next look-up tries again.
    () => asked.delete(ID),
  )
}

/** The names of assets of which only the ID is at hand, as in a list's address. */
export const assetNames = {
  /** Reactive; an unknown name is asked for. */
  get(ID: number | null): string | undefined {
    if (!ID) return undefined
    if (!names.has(ID) && !asked.has(ID)) load(ID)
    return names.get(ID)
  },
  set: (ID: number, name: string): void => void names.set(ID, name),
}
