import { computed, reactive } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { t, tKey } from '@/i18n/lang'
import { dialogs } from '@/ui/dialogs/dialogs'
import { chooseOne } from '@/ui/dialogs/sheets'
import type { UploadApi } from '../../uploads/uploads'
import type { AttachmentPool, AttachmentRecord } from '../attachmentRecord'
import { attachmentsApi } from '../attachmentsApi'
import { listedRecords, sortTexts } from './listRules'
import RenameSheet from './RenameSheet.vue'
import SelectionSheet from './SelectionSheet.vue'

export interface AttachmentListProps {
  /** Renaming and deleting change it in place, as sorting does `pool`. */
  list?: AttachmentRecord[] | null
  pool?: AttachmentPool | null
  /** Allows renaming and sorting. */
  edit?: boolean
  /** Allows deleting, which also needs `uploadApi`. */
  mayDelete?: boolean
  uploadApi?: UploadApi
  /** Only the rows, as under a comment. */
  compact?: boolean
  /** Pictures and videos stand above as tiles. Their rows, with what can be done to them, unfold on request. */
  tiled?: boolean
}

export function useAttachmentList(props: Readonly<AttachmentListProps>) {
  // Loaded items are often shallow; through these proxies a change shows all the same.
  const all = computed(() => reactive(props.list ?? []))
  const pool = computed(() => props.pool && reactive(props.pool))
  const records = computed(() => listedRecords(all.value, pool.value?.sort))

  const sorting = useAction(async () => {
    const target = pool.value
    const sort = await chooseOne({
      title: t('Sort', 'home'),
      options: sortTexts.map(([value, text]) => ({ value, label: tKey(text, 'attachments') })),
      selected: sortTexts.find(([value]) => value === target?.sort)?.[0] ?? 'ID',
    })
    if (!sort || !target) return
    await attachmentsApi.sort(target, sort)
    target.sort = sort
  })

  function openRename(record: AttachmentRecord): void {
    async function rename(name: string) {
      await attachmentsApi.rename(record, name, props.uploadApi?.getSubject())
      // After a lost answer the list has been read anew.
      for (const one of all.value) if (one.ID === record.ID) one.title = name
    }
    dialogs.open(RenameSheet, { title: record.title, rename })
  }

  async function removeThrough(uploadApi: UploadApi, chosen: AttachmentRecord[]): Promise<void> {
    const IDs = chosen.map(({ ID }) => ID)
    // The request names files by what the upload interface knows of them.
    const isKnown = (ID: AttachmentRecord['ID']) => uploadApi.uploaded.some((known) => known.ID === ID)
    if (!IDs.every(isKnown)) uploadApi.setUploaded(all.value)
    await uploadApi.removeMultiple(IDs)
    all.value.splice(0, Infinity, ...all.value.filter(({ ID }) => !IDs.includes(ID)))
  }

  function openSelection(): void {
    const uploadApi = props.mayDelete ? props.uploadApi : undefined
    const remove = uploadApi && ((chosen: AttachmentRecord[]) => removeThrough(uploadApi, chosen))
    dialogs.open(SelectionSheet, { records: records.value, remove })
  }

  return { records, sorting, openRename, openSelection }
}
