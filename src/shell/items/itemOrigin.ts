import { zubs } from '@/core/zubs/zubs'
import { capitalised } from '@/i18n/capitalised'
import { toNumber, type WireNumber } from '@/lib/wire'
import { getTypeName } from './typeName'

/** What kind of item an entry of a mixed list is, and in which zub if there are several. Reactive. */
export function originOf(itemType: string, zubID?: WireNumber): string {
  const zubName = zubs.size() > 1 ? zubs.getName(toNumber(zubID)) : ''
  return [capitalised(getTypeName(itemType)), zubName].filter(Boolean).join(' · ')
}
