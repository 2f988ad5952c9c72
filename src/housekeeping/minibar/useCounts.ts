import { computed, shallowReactive, watch } from 'vue'
import { createFormInput } from '@/common/form/formInput'
import { putAside, readAddress } from '@/common/form/kept/keptForms'
import { forgetLeft, leftForms, type LeftForm } from '@/common/form/kept/leftForms'
import { useKeptInput } from '@/common/form/useKeptInput'
import { t } from '@/i18n/lang'
import { whenItemGoes } from '@/shell/detail/whenItemGoes'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useOpenForm } from '@/ui/fields/openForms'
import { consumptionText, usedOf } from './consumption'
import type { MinibarRecord } from './minibarApi'

/** What the member has counted, by article, and the minibar as they knew it. */
interface Count {
  used: Partial<Record<number, number>>
  knownAs: MinibarRecord | undefined
}

type Counts = Partial<Record<number, Count>>

export interface CountedRoom {
  unitName?: string
  /** Where the counts can be continued once the screen has gone. Without it, that is the screen itself. */
  page?: string
}

const without = (ID: number, { [ID]: _, ...others }: Counts): Counts => others

/**
 * What the member has counted in a room's minibars and not sent yet. No load touches it, and the phone keeps
 * it beyond the screen, the work and the end of the app.
 */
export function useCounts(loaded: () => readonly MinibarRecord[], { unitName, page }: CountedRoom) {
  const { form, input } = useKeptInput(
    () => {
      const form = shallowReactive<{ unsent: Counts }>({ unsent: {} })
      return { form, input: createFormInput(() => form) }
    },
    { title: () => [t('Minibar', 'housekeeping'), unitName].filter(Boolean).join(': ') },
  )
  const hasUnsent = () => Object.keys(form.unsent).length > 0

  const minibarList = computed(() =>
    loaded().map((minibar) => ({
      ...minibar,
      articles: minibar.articles.map((article) => ({
        ...article,
        used: form.unsent[minibar.ID]?.used[article.ID] ?? article.used,
      })),
    })),
  )

  const address = page ?? readAddress().address
  const openForm = useOpenForm({
    keep: () => ({
      address,
      words: consumptionText(
        minibarList.value.filter(({ ID }) => form.unsent[ID]).flatMap(({ articles }) => articles),
      ),
    }),
  })
  // An earlier run of the app, or the room's other page, may have left some. What has been entered here since
  // goes before.
  watch(
    () => leftForms.value.find((left): left is LeftForm => left.kind === 'form' && left.address === address),
    (left) => {
      if (!left?.state) return
      const entered = form.unsent
      input.putBack({ ...left, state: left.state })
      form.unsent = { ...form.unsent, ...entered }
      openForm.noteTry(left.tried)
      forgetLeft(left.ID)
    },
    { immediate: true },
  )
  // The guest is to be charged, whoever cleans the room now.
  whenItemGoes(() => hasUnsent() && openForm.phase === 'editing' && putAside(openForm))

  useLossPreventer(() => ({
    isDirty: hasUnsent,
    // It also asks about what a field of the checklists beside the minibar cannot read.
    hintText: hasUnsent()
      ? t('Do you really want to leave without saving your minibar charges?', 'housekeeping')
      : t('Do you want to discard your changes?', 'mobileApp'),
  }))

  /** What is as it was known has not to be sent. */
  function keep(ID: number, counts: Count['used'], knownAs?: MinibarRecord): void {
    const isNew = ([article, count]: [string, number | undefined]) =>
      !knownAs || usedOf(knownAs, Number(article)) !== count
    const used = Object.fromEntries(Object.entries(counts).filter(isNew))
    const others = without(ID, form.unsent)
    form.unsent = Object.keys(used).length ? { ...others, [ID]: { used, knownAs } } : others
  }

  return {
    input,
    openForm,
    hasUnsent,
    /** As loaded, with the member's counts. */
    minibarList,
    of: (ID: number) => form.unsent[ID],
    areOnlyOf: (ID: number) => Object.keys(form.unsent).every((other) => Number(other) === ID),

    enter(ID: number, articleID: number, count: number): void {
      const { used, knownAs = loaded().find((minibar) => minibar.ID === ID) } = form.unsent[ID] ?? {}
      const counts = { ...used, [articleID]: count }
      // After a lost answer, more may be booked than is known.
      if (openForm.tried) form.unsent = { ...form.unsent, [ID]: { used: counts, knownAs } }
      else keep(ID, counts, knownAs)
    },
    /** Those that say something else than what is `booked` now still have to be sent. */
    noteBooked: (booked: MinibarRecord) => keep(booked.ID, form.unsent[booked.ID]?.used ?? {}, booked),
    drop: (ID: number) => void (form.unsent = without(ID, form.unsent)),
  }
}
