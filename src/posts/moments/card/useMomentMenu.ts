/*
 * Gives a moment its menu and carries out what is chosen there. Changes such as observing,
 * ignoring or closing the comments share one action, which takes a function from the shown moment
 * to the changed one and hands the result to the host. Deleting and translating run on their own,
 * since one ends with the moment gone and the other changes only what is displayed. The host owns
 * the record; nothing here writes to it.
 */
import { Bell, BellOff, Flag, Languages, MessageCircle, MessageCircleOff, Pencil, Trash2 } from 'lucide'
import { computed, shallowRef } from 'vue'
import { ignoreFeature } from '@/common/ignoring/ignoreFeature'
import { ifGone } from '@/common/sending/ifGone'
import { useItemAction } from '@/common/item/useItemAction'
import { moderationReportModal } from '@/common/moderation/moderationModals'
import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { path } from '@/lib/path'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import { listPicker } from '@/platform/listPicker'
import { isUser } from '@/shell/members/memberFacts'
import { openOptions } from '@/shell/screen/openOptions'
import { translate } from '@/shell/translation/translationApi'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import type { MomentRecord } from '../momentRecord'
import { momentsApi } from '../momentsApi'
import { setCommentsOpen } from './momentThread'

interface MomentHost {
  /**
   * A function, so that each action works on the record as it is when the action starts, not as it
   * was at setup.
   */
  moment: () => MomentRecord
  onChange: (moment: MomentRecord) => void
  onRemove: (moment: MomentRecord) => void
}

/**
 * Adds the server's message if the failure carries one: "Locked" is appended as ": Locked". A
 * missing, empty or non-text message adds nothing, not even the colon.
 */
function showDeleteFailure(failure: unknown): void {
  const data = isRecord(failure) && isRecord(failure.data) ? failure.data : {}
  const reason = typeof data.message === 'string' && data.message ? `: ${data.message}` : ''
  errorHandler.errorMessage(failure, { text: t('Error deleting moment!', 'moments') + reason })
}

/** What the member can do with a moment. */
export function useMomentMenu({ moment, onChange, onRemove }: MomentHost) {
  // Keeps the source text beside its translation, which is how an outdated translation is
  // recognised.
  const translation = shallowRef<{ of: string; text?: string }>()
  /** Gone once the moment has been edited. */
  const translatedText = computed(() =>
    translation.value?.of === moment().displayText ? translation.value.text : undefined,
  )

  // Works as a switch: with a translation on show it only drops that and asks for nothing.
  const autoTranslate = useAction(async () => {
    if (translatedText.value !== undefined) {
      translation.value = undefined
      return
    }
    // The text is taken before waiting. If the moment is edited meanwhile, the answer belongs to
    // the old text and is not shown.
    const { ID, zubID, displayText: of } = moment()
    const [text] = await translate({ item: { ID, zubID }, itemType: 'moment' }, [of])
    translation.value = { of, text }
  })

  const change = useItemAction({
    isRepeatable: true,
    send: (make: (moment: MomentRecord) => Promise<MomentRecord>) => make(moment()),
    after: (_, changed) => onChange(changed),
  })

  // Returns the handler for a menu entry, so calling it with true or false does not start anything
  // yet.
  const setIgnored = (isIgnored: boolean) => () =>
    change.run(async (shown) => {
      // The feature is given a copy, so the moment on show keeps its state if the call fails.
      const ignoring = { ...shown.ignoring }
      await ignoreFeature[isIgnored ? 'ignore' : 'unignore'](ignoring, shown.itemType, shown)
      // Whoever does not ignore the moment now counts as an observer. Ignoring it leaves
      // isObserver as it was.
      return { ...shown, ignoring, isObserver: shown.isObserver || !ignoring.isIgnorer }
    })

  const deletion = useItemAction(
    {
      ask: (_: MomentRecord) =>
        askToConfirm({
          headline: t('Delete this moment', 'moments'),
          text: t('Really delete this moment?', 'moments'),
          cancel: t('Cancel', 'moments'),
          confirm: t('Delete', 'moments'),
          danger: true,
        }),
      send: ({ ID }) => momentsApi.delete(ID),
      findOut: ({ ID }) => ifGone(momentsApi.get(ID, { background: true })),
      // Tells the rest of the app through the bus; the host hears of it separately, through
      // onRemove.
      after: (moment) => rootBus.emit('itemRemoved', moment),
      leave: onRemove,
    },
    showDeleteFailure,
  )

  // After an edit there is no matching translation any more, so the label goes back to offering
  // one.
  function translationLabel(): string {
    if (translatedText.value !== undefined) return t('Show original', 'user')
    return listPicker.isAvailable ? t('Translate with Google', 'user') : t('Translate content', 'user')
  }

  function notificationActions(): (MenuAction | false)[] {
    const { ignoring, isObserver, currentUserRights } = moment()
    const observe = t('Observe', 'moments')
    // Without a role of their own in the moment, the member has to be added as an observer first.
    // Only those with a role can switch between ignoring and observing, and only with the right to
    // ignore.
    if (!ignoring.ownRole) {
      // The answer may be empty; the shown moment is then passed on unchanged.
      const startObserving = async (shown: MomentRecord) => (await momentsApi.observe(shown.ID)) ?? shown
      return [{ label: observe, icon: Bell, run: () => change.run(startObserving) }]
    }
    if (!currentUserRights.ignore) return []
    return ignoring.isIgnorer || !isObserver
      ? [{ label: observe, icon: Bell, run: setIgnored(false) }]
      : [{ label: t('Disable notifications', 'moments'), icon: BellOff, run: setIgnored(true) }]
  }

  // Called when the menu is opened, so rights and labels are those of that moment in time.
  function actions(): MenuAction[] {
    const { ID, itemType, zubID, createrID, commentsClosed, currentUserRights: rights } = moment()
    const setOpen = (isOpen: boolean) => () => change.run((shown) => setCommentsOpen(shown, isOpen))
    const all: (MenuAction | false | undefined)[] = [
      rights.edit && {
        label: t('Edit', 'moments'),
        icon: Pencil,
        run: () => router.push(path`/moments/edit/${ID}`),
      },
      user.hasProduct('automatedTranslation', zubID) && {
        label: translationLabel(),
        icon: Languages,
        run: autoTranslate.run,
      },
      ...notificationActions(),
      rights.close &&
        (commentsClosed
          ? { label: t('Open comments', 'moments'), icon: MessageCircle, run: setOpen(true) }
          : { label: t('Close comments', 'moments'), icon: MessageCircleOff, run: setOpen(false) }),
      !isUser(createrID) && {
        label: t('Report content', 'user'),
        icon: Flag,
        // Reporting is left out for the member's own moments.
        run: () => moderationReportModal.open({ entity: { entity: itemType, entityMapping: { ID } } }),
      },
      rights.delete && {
        label: t('Delete', 'moments'),
        icon: Trash2,
        danger: true,
        // The moment is fixed at the tap, so the steps of the deletion are all given the same
        // record.
        run: () => deletion.run(moment()),
      },
    ]
    // Rights may be false or undefined, and either leaves its entry out.
    return all.filter((action) => action !== false && action !== undefined)
  }

  /** A reader who cannot change the moment is not told so. */
  const menuTitle = computed(() => {
    const { edit, delete: remove, close } = moment().currentUserRights
    return edit || remove || close ? t('Change moment', 'moments') : t('Options', 'repairs')
  })

  return {
    menuTitle,
    translatedText,
    isBusy: computed(() => autoTranslate.isBusy.value || change.isBusy || deletion.isBusy),
    autoTranslate: autoTranslate.run,
    showMomentMenu: () => openOptions(menuTitle.value, actions()),
  }
}
