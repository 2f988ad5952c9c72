import { computed, proxyRefs } from 'vue'
import { queueFile } from '@/core/files/cameraQueue'
import { router } from '@/core/navigation/router'
import type { DeviceFile } from '@/platform/files/camera'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import type { EntryChoice, EntryPlace } from './entryChoice'
import { allowCreate } from './entryKinds'
import { takePhoto } from '@/common/uploads/sources/takePhoto'

const NewEntrySheet = lazyDialog(() => import('./NewEntrySheet.vue'))

/** "New entry": asks what to create and where, and opens that form. With a place, the entry is about that room. */
export function useNewEntry(placeOf: () => EntryPlace | undefined = () => undefined) {
  /** False when the member has called it off. */
  async function open(photo?: DeviceFile): Promise<boolean> {
    const place = placeOf()
    const sheet: DialogHandle<EntryChoice> = dialogs.open(NewEntrySheet, { place, photo })
    const choice = await unlessDismissed(sheet)
    if (!choice) return false
    // Only now, so that the photo of an entry that was called off does not turn up in a later form.
    choice.files.forEach(queueFile)
    const { path, query } = router.resolve(choice.route)
    await router.push({ path, query: { ...query, ...(place && { locationID: place.locationID }) } })
    return true
  }

  return proxyRefs({
    mayCreate: computed(() => allowCreate(placeOf()?.zubID).length > 0),
    open,
    photoAndCreate: async (): Promise<void> => {
      const photo = await takePhoto()
      if (photo) await open(photo)
    },
  })
}
