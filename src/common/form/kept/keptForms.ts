import { effect, nextTick, watch, type ReactiveEffectRunner } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { userCore } from '@/core/session/userCore'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { toFlag } from '@/lib/wire'
import { headlineOf } from '@/shell/form/leaving'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { subjectOf } from '@/ui/dialogs/stack/dialogTitle'
import {
  endForm,
  formsToKeep,
  isOnItsWay,
  openForms,
  unsavedForms,
  type OpenForm,
} from '@/ui/fields/openForms'
import { openDraft } from '../../templates/drafts/draftIntent'
import { sentDrafts } from '../../templates/drafts/sentDrafts'
import { lookForDraft } from '../../templates/templatesApi'
import { run, storedList } from '../../unsent/storedList'
import type { SentFile } from '../../uploads/transferQueue'
import { forgetLeft, leftForms, offer, wantedID, type LeftForm, type LeftInput } from './leftForms'
import { wordsIn } from './wordsIn'

const PAUSE_MS = 1000

const stored = storedList<LeftInput>('keptForms', {
  toEntry(left) {
    const known = { ...left, fate: left.fate === 'sought' ? 'sent' : left.fate } as const
    // Of a form with a password, only the words outlast the app.
    return 'address' in known && !known.state ? { ...known, kind: 'words' } : known
  },
})

let latest = ''

const titleOf = (form: OpenForm): string =>
  form.title?.() || [headlineOf(form), form.dialog && subjectOf(form.dialog)].filter(Boolean).join(': ')

/** The title and words of each form when it was last on show. One that has been left shows none. */
const seen = new WeakMap<OpenForm, Pick<LeftInput, 'title' | 'words'>>()

function toLeft(form: OpenForm): LeftInput {
  if (openForms.has(form) && form.phase !== 'away')
    seen.set(form, { title: titleOf(form), words: wordsIn(form.dialog) })
  const { title = '', words = '' } = seen.get(form) ?? {}
  const { ID, tried } = form
  const fate = tried || isOnItsWay(form) ? 'sent' : undefined
  return { kind: 'words', ID, run, title, excerpt: form.excerpt?.(), words, tried, fate, ...form.keep?.() }
}

/** Of a form that cannot be opened again, photos on the phone are offered by themselves, and other files are named. */
function withFiles(left: LeftInput, files: readonly SentFile[] = []): LeftInput[] {
  if (left.kind !== 'words') return [left]
  const pictures = files.flatMap(({ title, file }): LeftInput[] =>
    typeof file === 'string'
      ? [{ ...left, kind: 'picture', ID: `${left.ID} ${file}`, words: title, picture: file }]
      : [],
  )
  const others = files.filter(({ file }) => typeof file !== 'string').map(({ title }) => title)
  return [...pictures, { ...left, words: [left.words, ...others].filter(Boolean).join('\n') }]
}

const present = (): LeftInput[] =>
  formsToKeep()
    .flatMap((form) => withFiles(toLeft(form), form.files?.()))
    .filter((left) => left.words || ('state' in left && left.state))

/** A left form with the files that have arrived since. A picture comes with the next start of the app, or not at all. */
function asOfNow(left: LeftInput): LeftInput {
  if (!('address' in left)) return left
  if (left.live) return { ...left, ...left.live().keep() }
  return { ...left, files: left.files && { ...left.files, awaitsPicture: undefined } }
}

let timer: ReturnType<typeof setTimeout> | undefined

function store(): void {
  clearTimeout(timer)
  timer = undefined
  const forms = [...leftForms.value.map(asOfNow), ...present()]
  const text = JSON.stringify(forms)
  if (text === latest || !userCore.get().ID) return
  latest = text
  void stored.update((list) => [...list.filter((form) => form.run !== run), ...forms])
}

/** Keeps what is in open forms on the phone, from the first entry until it is saved, discarded or a draft. */
export const startKeptForms = lazy(async () => {
  leftForms.value = [...(await stored.takeOver()), ...leftForms.value]
  const storeNow: ReactiveEffectRunner = effect(store, {
    scheduler: () => (timer ??= setTimeout(storeNow, PAUSE_MS)),
  })
  // What is saved or given up must not be offered again, and what is sent may be left, and then has no words on show.
  watch(() => [...openForms].map(({ phase, tried }) => [phase, tried]), storeNow)
  // Words that could only be copied have been saved once they were sent from the same place.
  watch(
    () => [...openForms].filter(({ phase }) => phase === 'saved').map((form) => seen.get(form)),
    (saved) => {
      const isSaved = (left: LeftInput) =>
        left.kind === 'words' && saved.some((form) => form?.title === left.title && form.words === left.words)
      leftForms.value = leftForms.value.filter((left) => !isSaved(left))
    },
  )
  // A phone ends an app in the background without notice, for instance while the camera is open.
  document.addEventListener('visibilitychange', storeNow)
  window.addEventListener('pagehide', storeNow)
  rootBus.on('logoutProcess', storeNow)
})

/** What leads back to the screen on show, and the form that it is to take up again. */
export function readAddress() {
  const { path, query } = appHistory.present()
  const { intentID, draftIntentID, reopened: _, ...rest } = query
  const intent = quivoraIntent.get(String(intentID))
  return {
    address: router.resolve({ path, query: rest }).fullPath,
    before: appHistory.get(-2),
    intent: intent && { type: intent.type, infos: intent.infos },
    // Not what has been noted there since, for whoever comes back.
    reopened: router.currentRoute.value.query.reopened,
  }
}

/** The thread takes up the form with the `wantedID`, at once or when it is opened. */
async function reopenInThread({ ID, address }: LeftForm): Promise<void> {
  wantedID.value = ID
  await nextTick()
  if (leftForms.value.some((left) => left.ID === ID)) await router.push(address)
}

/** Opens the form again, with what was in it. */
export async function reopenLeft(left: LeftForm): Promise<void> {
  if (left.kind === 'thread') return reopenInThread(left)
  const { ID, address, before, intent, draft } = left
  const known = draft?.ID ? await lookForDraft(draft) : undefined
  // Without an answer, only the draft of an edit is opened as one: it alone leads back to what is edited.
  const present = known ? known.present : toFlag(draft?.options.isEdit) && draft
  if (present) return openDraft(present)
  const { path, query } = router.resolve(address)
  const intentID = intent && quivoraIntent.create(intent.type, intent.infos).id
  const form = { path, query: { ...query, intentID, reopened: ID } }
  // After a reload the same form is on show, and empty. Its address may name what is to be opened already.
  if (routeParams.get('reopened') === ID) await appHistory.leaveTo(address)
  await (router.currentRoute.value.path === path ? appHistory.leaveTo(form) : router.push(form))
  if (before && routeParams.get('reopened') === ID) appHistory.insert(before, -2)
}

/** Lets go of it, with its draft, unless that has been continued elsewhere since. */
export async function discardLeft(left: LeftInput): Promise<void> {
  forgetLeft(left.ID)
  // If that fails, it is tried again at the next start.
  if (left.kind === 'form' && left.draft) await sentDrafts.remove(left.draft).catch(() => undefined)
}

/** For a form that goes unsaved. It is offered until it is open again. */
export function putAside(form: OpenForm): void {
  offer(toLeft(form))
}

/** For what nothing takes any more: it can still be copied. */
export function offerToCopy(form: OpenForm, fate?: 'gone'): void {
  const left = withFiles(toLeft(form), form.files?.()).filter(({ words }) => words)
  left.forEach((one) => offer(one.kind === 'words' ? { ...one, fate } : one))
}

/** For a form in a sheet whose item has gone: it closes without a question. */
export function closeAsGone(form: OpenForm): void {
  if (!unsavedForms().includes(form)) return
  offerToCopy(form, 'gone')
  endForm(form)
  form.dialog?.destroy('gone')
}

/** Leads back to a form that has been left. If the member has to finish something else first, it is offered there. */
export async function reopenForm(form: OpenForm): Promise<void> {
  endForm(form)
  const left = toLeft(form)
  offer(left)
  if ('address' in left) await reopenLeft(left)
}

/** What is on its way from the thread of that address, where the member may have come back to it. */
export const wordsOnTheirWay = (address: string): string | undefined =>
  [...openForms]
    .filter(({ phase }) => phase === 'away')
    .map(toLeft)
    .find((left) => left.kind === 'thread' && left.address === address)?.words

/** For a thread that has another address now. */
export async function moveThread(from: string, to: string): Promise<void> {
  await startKeptForms()
  leftForms.value = leftForms.value.map((left) =>
    left.kind === 'thread' && left.address === from ? { ...left, address: to } : left,
  )
}
