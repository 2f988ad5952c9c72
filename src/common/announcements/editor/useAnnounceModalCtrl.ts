/*
 * Holds the state behind a dialog that writes, changes or removes the announcement of one item.
 * Loaded data fills a reactive form, from which the preview picture and the error flags are
 * computed, and saving turns the same form into request fields. The input guard and the submit
 * share that form and one uploadApi, so both are created before them. Errors stay hidden until the
 * first attempt to submit.
 */
import { computed, proxyRefs, reactive, ref, watch } from 'vue'
import { fitImage } from '@/core/http/fitImage'
import { useLoadOnce } from '@/core/http/useLoad'
import { signedAddress } from '../../attachments/attachmentRecord'
import { onlyEntry } from '../../sending/newEntry'
import { useFormSubmit } from '../../form/useFormSubmit'
import { useInputGuard } from '../../form/useInputGuard'
import { readAgain } from '../../sending/readAgain'
import { useItemAction } from '../../item/useItemAction'
import { uploads } from '../../uploads/uploads'
import type { AnnouncedItem, AnnouncementRecord } from '../announcementRecord'
import { announcementsApi } from '../announcementsApi'
import { placeholdersOf } from '../placeholders'
import { endError, formOf, isWebAddress, pictureFields, saveFields, startForm } from './announcementForm'
import { announcementInWords } from './inWords'

export interface AnnounceProps {
  type: string
  item: AnnouncedItem
  /** The item has an announcement already. */
  edit: boolean
  /** The item's present announcement has not ended yet. */
  isActive: boolean
}

const PICTURE_FIELDS = ['imgType', 'imgKey', 'imgUrl', 'storedUpload'] as const
const PREVIEW = { width: 850, height: 275 }

/**
 * Asks first whether the item is announced, so get is called only where there is something to
 * read; otherwise the result is undefined.
 */
async function presentOf(item: AnnouncedItem) {
  const { isAnnounced } = await announcementsApi.isAnnounced(item)
  return isAnnounced ? announcementsApi.get(item) : undefined
}

/**
 * The props are destructured once, so the controller stays with the item it was set up for and
 * doesn't follow a later change of props.
 */
export function useAnnounceModalCtrl(
  { type, item, edit }: AnnounceProps,
  close: (saved?: AnnouncementRecord) => void,
) {
  const form = reactive(startForm(item))
  const placeholders = placeholdersOf(item)
  const uploadApi = uploads.getApi('handover/attachement', { zubID: item.zubID })
  const input = useInputGuard(() => form, {
    inWords: announcementInWords,
    uploads: uploadApi,
    choice: PICTURE_FIELDS,
  })
  const submittedOnce = ref(false)

  const load = useLoadOnce(async () => {
    const [templates, stored] = await Promise.all([
      announcementsApi.backgrounds(),
      edit ? announcementsApi.get(item) : undefined,
    ])
    return { templates, stored }
  })
  const { data } = load
  watch(data, (loaded) => {
    const stored = loaded?.stored
    // Object.assign keeps the form object itself, which the guard and the caller hold; a new
    // object would leave them with the old one.
    if (stored) input.fill(() => Object.assign(form, formOf(stored)))
  })

  const upload = computed(() => uploadApi.uploaded.at(-1))
  const imgTicket = computed(() => upload.value && uploadApi.ticket)

  const picture = computed(() => {
    if (form.imgType === 'url') return isWebAddress(form.imgUrl) ? form.imgUrl : undefined
    if (form.imgType === 'upload') return upload.value ? signedAddress(upload.value) : form.storedUpload
    const templates = data.value?.templates ?? []
    // A key that no template has falls back to the first template, while an empty key shows no
    // picture.
    const template = form.imgKey && (templates.find(({ key }) => key === form.imgKey) ?? templates[0])
    return template ? fitImage(template.url, PREVIEW.width, PREVIEW.height) : undefined
  })

  const saving = useFormSubmit({
    isValid() {
      // Set before the checks, so that a failed first attempt already makes endError and
      // lacksPicture show.
      submittedOnce.value = true
      return !endError(form) && saveFields(form, placeholders.title, imgTicket.value) !== undefined
    },
    // Files uploaded before the user switched to a template or a link play no part in the submit.
    uploads: () => (form.imgType === 'upload' ? uploadApi : undefined),
    storedFiles: async () =>
      formOf(await announcementsApi.get(item)).storedUpload ? uploadApi.uploaded : [],
    async catchUp() {
      if (edit) input.catchUp(formOf(await readAgain(announcementsApi.get(item))))
    },
    newest: () =>
      edit
        ? undefined
        : onlyEntry(
            () => presentOf(item),
            ({ headline }) => headline,
          ),
    send(arrived) {
      // The ID of a record handed in by the submit wins over the loaded one; with neither, the
      // announcement is sent without an ID.
      const announcementID = arrived?.ID ?? data.value?.stored?.ID
      const fields = saveFields(form, placeholders.title, imgTicket.value)
      return announcementsApi.save(type, item, { ...fields, announcementID })
    },
    leave: close,
  })

  const removal = useItemAction({
    async send() {
      const stored = data.value?.stored
      if (stored) await announcementsApi.delete(stored.ID, item.zubID)
    },
    after: () => close(),
  })

  return proxyRefs({
    form,
    placeholders,
    uploadApi,
    upload,
    picture,
    templates: computed(() => data.value?.templates),
    load,
    lacksPicture: computed(() => submittedOnce.value && !pictureFields(form, imgTicket.value)),
    endError: computed(() => (submittedOnce.value ? endError(form) : undefined)),
    save: saving.submit,
    submitting: saving.isSaving,
    remove: removal.run,
    removing: computed(() => removal.isBusy),
  })
}
