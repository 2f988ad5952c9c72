/*
 * Holds the state and the submit cycle of the form that posts a moment or changes one. The source
 * decides which: one with an `ID` is an edit, one without is a new post. Text, zub and uploads
 * form one input that goes through `useKeptInput`, and watchers tie it to the mentions, the
 * recipient search and the error. Submitting checks the content, sends it through `momentsApi`
 * and, after an edit, announces the changed record.
 */
import { computed, reactive, ref, toRef, watch } from 'vue'
import { hasSaidFiles, type SaidFiles } from '@/common/attachments/sameFiles'
import { editorsApi } from '@/common/editor/editorsApi'
import { withoutStrangers } from '@/common/editor/mentions/mention'
import { createFormInput } from '@/common/form/formInput'
import type { NewEntry } from '@/common/sending/newEntry'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useKeptInput } from '@/common/form/useKeptInput'
import { readAgain } from '@/common/sending/readAgain'
import { asyncRecipientsSearch } from '@/common/pickers/recipients/asyncRecipientsSearch'
import { useSharedFiles } from '@/common/uploads/sources/intentHandler'
import { uploads } from '@/common/uploads/uploads'
import { dequeueFiles } from '@/core/files/cameraQueue'
import { areaLocks } from '@/core/members/role/areaLocks'
import { appHistory } from '@/core/navigation/appHistory'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { announceEdit } from '@/shell/items/itemEvents'
import { textOnOneLine } from '@/ui/markup/inert'
import { contentOf, type MomentRecord } from '../momentRecord'
import { momentsApi } from '../momentsApi'
import { hasText, withoutForeignPictures } from '../momentText'

/** A moment that is to be changed, or the zub for a new one. */
export type MomentSource = MomentRecord | { zubID: number }

const uploadBase = 'moments/attachement'

/**
 * An edit enters the stored attachments as uploaded, so that a moment with two photos and no text
 * can pass `isValid` without a new upload.
 */
function uploadApiOf(source: MomentSource) {
  if (!('ID' in source)) return uploads.getApi(uploadBase, { zubID: source.zubID })
  const api = uploads.getApi(uploadBase, { momentID: source.ID, poolId: source.attachementPoolID })
  api.setUploaded(source.attachements)
  return api
}

const leaveQuestion = (isNew: boolean) => ({
  hintText: isNew
    ? t(
        'You have not posted your moment, yet. If you discard it now, you will lose access to this post',
        'moment',
      )
    : t('You have not saved your changes, yet. Do you want to discard changes?', 'moment'),
  discardText: isNew ? t('Discard post', 'moment') : t('Discard changes', 'moment'),
  stayText: t('Keep editing', 'moment'),
})

/**
 * Appends the first non-empty string of `message` and `error`, so `{ message: '', error: 'Too
 * long' }` ends in ": Too long". A failure without such data gets the general text alone.
 */
function failureText(failure: unknown): string {
  const data = isRecord(failure) && isRecord(failure.data) ? failure.data : {}
  const reason = [data.message, data.error].find((one) => typeof one === 'string' && one)
  return t('Error saving moment data', 'moments') + (typeof reason === 'string' ? `: ${reason}` : '')
}

interface SaidMoment {
  text: string
  zubID: number
  files?: SaidFiles
}

const newestMoments: NewEntry<MomentRecord, SaidMoment> = {
  kind: 'moment',
  async read({ zubID }, newestID) {
    const moments = await momentsApi.newestOf(user.get().ID, zubID, newestID)
    return moments.map((moment) => ({
      ID: moment.ID,
      // Both sides are put on one line, so differences that this levels out do not prevent a
      // match. Equal text with other files is still a different moment.
      isSame: ({ text, files }) =>
        textOnOneLine(moment.text) === textOnOneLine(text) && hasSaidFiles(files, moment.attachements),
      title: textOnOneLine(moment.text) || moment.media.map(({ title }) => title).join(', '),
      time: moment.createTime,
      saved: moment,
    }))
  },
}

function createForm(source: MomentSource) {
  // A save drops foreign pictures too, so the form does not open with something that would vanish
  // on sending.
  const form = reactive({ text: 'text' in source ? withoutForeignPictures(source.text) : '' })
  const zubID = ref(source.zubID)
  const uploadApi = uploadApiOf(source)
  // The zub lies outside `form`, so the input has to be told how to read it and how to put it
  // back.
  const part = {
    read: () => ({ zubID: zubID.value }),
    put: (stored: { zubID: number }) => (zubID.value = stored.zubID),
  }
  const input = createFormInput(() => form, { uploads: uploadApi, part })
  return { text: toRef(form, 'text'), zubID, uploadApi, input }
}

export function useMomentForm(source: MomentSource) {
  const momentID = 'ID' in source ? source.ID : undefined
  const { text, zubID, uploadApi, input } = useKeptInput(() => createForm(source), { isEdit: 'ID' in source })
  const error = ref('')
  const editorApi = editorsApi.get()
  useSharedFiles(uploadApi)
  // Photos that were taken before the form was opened.
  if (!momentID) for (const photo of dequeueFiles()) uploadApi.attach(photo)

  watch(
    zubID,
    (chosen, before) => {
      // `before` is undefined on the immediate first run, so opening the form leaves the mentions
      // alone. A later change from zub 1 to zub 2 filters the text for zub 2.
      if (before) text.value = withoutStrangers(text.value, chosen)
      editorApi.setSearchApi(
        asyncRecipientsSearch.get({ zubs: chosen, exclusionCriteria: [areaLocks.moments] }),
      )
      if (!momentID) uploadApi.setSubject({ zubID: chosen })
    },
    { immediate: true },
  )

  // Counts waiting and running uploads as well: with no text, nothing uploaded and one file
  // uploading, the sum is 1 and there is content. `isValid` is stricter.
  const hasContent = computed(() => {
    const { uploaded, uploading, queue } = uploadApi
    return hasText(text.value) || uploaded.length + uploading.length + queue.length > 0
  })
  watch([text, () => uploadApi.uploaded.length], () => (error.value = ''))
  useLossPreventer(() => ({
    ...leaveQuestion(!momentID),
    isDirty: input.hasEntries,
  }))

  const { submit, isSaving } = useFormSubmit({
    // Without text or uploaded files this still passes while `uploadIsReady()` is false, so that
    // pending files are not reported as missing. Once it is true, the same form gets the error.
    isValid() {
      // A file that the member has agreed to leave out does not make a moment.
      const isComplete = hasText(text.value) || uploadApi.uploaded.length > 0 || !uploadApi.uploadIsReady()
      error.value = isComplete ? '' : t('Please fill in text or upload something', 'moments')
      return isComplete
    },
    uploads: uploadApi,
    // An edit reads its own moment by ID. A new post takes the highest ID among the member's
    // moments in the chosen zub, or undefined if there are none.
    async storedFiles() {
      if (momentID) return (await momentsApi.get(momentID, { background: true })).attachements
      // The answer to a save does not name the moment, but IDs count up.
      const own = await momentsApi.newestOf(user.get().ID, zubID.value)
      return own.toSorted((a, b) => b.ID - a.ID)[0]?.attachements
    },
    said: () => ({ ...input.contents(), zubID: zubID.value }),
    // A new moment that has not turned up has no ID to read, so the input stays as it is.
    async catchUp(arrived) {
      const ID = momentID ?? arrived?.ID
      if (!ID) return
      const now = await readAgain(momentsApi.get(ID, { background: true }))
      input.catchUp({ text: withoutForeignPictures(now.text) })
    },
    newest: () => (momentID ? undefined : newestMoments),
    // If an earlier attempt arrived as moment 9 in zub 3 and zub 3 is still chosen, 9 is sent and
    // that moment is changed. With zub 4 chosen, a new post sends no ID.
    send: (arrived) =>
      momentsApi.save({
        // A moment stays in its zub, so for another one it is posted anew.
        momentID: arrived?.saved.zubID === zubID.value ? arrived.ID : momentID,
        text: withoutForeignPictures(text.value),
        ticket: uploadApi.ticket ?? undefined,
        zubID: zubID.value,
      }),
    onFailure: (failure) => (error.value = failureText(failure)),
    reasonOf: failureText,
    excerpt: () => textOnOneLine(text.value),
    // `content` is spread last, so the new text, links and files replace those of `source`, while
    // its ID and rights stay. The upload list is copied so that the record does not share the
    // form's array.
    onSaved() {
      if (!('ID' in source)) return
      const content = contentOf(withoutForeignPictures(text.value), [...uploadApi.uploaded])
      announceEdit({ ...source, ...content })
    },
    // The feed, or the moment that the change began on, is not stepped back to a second time.
    leave: () => appHistory.leaveTo('/moments', appHistory.get(-2)?.startsWith('/moments') ? 2 : 1),
  })

  return { text, zubID, error, uploadApi, editorApi, hasContent, submit, isSaving }
}
