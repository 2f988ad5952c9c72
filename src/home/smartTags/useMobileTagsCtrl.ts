/*
 * Runs the screen of one smart tag: it loads the tag by the type and code in the route, decides
 * between showing and editing, and carries out changes. Editing depends on the rights, on
 * `wantsEdit` and on whether the tag leads anywhere. Changes go through the one `change` action
 * and end with a fresh record in `obj`, taken from the answer or from a reload. Once a plain NFC
 * tag has been formatted, the new smart tag takes the place of both `tagInfo` and `obj`.
 */
import { Layers, Pencil } from 'lucide'
import { computed, proxyRefs, ref, shallowRef } from 'vue'
import { useItemAction } from '@/common/item/useItemAction'
import { useLoad } from '@/core/http/useLoad'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { nfcListener } from '@/core/nfc/nfcListener'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { appName } from '@/shell/screen/appName'
import { useBackStep } from '@/shell/screen/useBackStep'
import { useScreen } from '@/shell/screen/useScreen'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { mobileTagsApi } from './mobileTagsApi'
import type { LinkKind, SmartTagRecord, TagInfo } from './tagRecord'
import { tagZubs } from './tagZubs'
import { useTagFormat } from './useTagFormat'

export type MobileTagsCtrl = ReturnType<typeof useMobileTagsCtrl>

export function useMobileTagsCtrl(startsEditing: boolean) {
  const tagInfo = shallowRef<TagInfo>({
    type: routeParams.get('tagtype') ?? '',
    code: routeParams.get('tagcode') ?? '',
  })
  // `tagInfo` is read at each call, so a reload after formatting asks for the new tag.
  const load = useLoad(() => mobileTagsApi.get(tagInfo.value))
  const { data: obj, reload } = load
  const wantsEdit = ref(startsEditing)

  // An assigned tag also needs the right to read it, and its own zub must be among those where the
  // member may edit tags. For an unassigned one, whose `zubID` is 0, a single such zub is enough,
  // as it can be assigned there.
  const hasEditAccess = computed(() => {
    const tag = obj.value
    if (!tag?.mayEdit) return false
    return tag.zubID ? tag.mayRead && tagZubs().some(({ ID }) => ID === tag.zubID) : tagZubs().length > 0
  })
  const leadsSomewhere = computed(() => Boolean(obj.value?.zubID) && !obj.value?.isEmpty)
  // A tag that leads nowhere is in editing whatever `wantsEdit` says. That is why `canFinish` asks
  // for a target as well: without one, `finish` would change nothing on the screen.
  const isEditing = computed(() => hasEditAccess.value && (wantsEdit.value || !leadsSomewhere.value))
  const canFinish = computed(() => isEditing.value && leadsSomewhere.value)
  const finish = () => {
    wantsEdit.value = false
  }

  const changing = useItemAction({
    async send(write: (tag: SmartTagRecord) => Promise<unknown>) {
      // The first link must not end the editing that the empty tag began.
      wantsEdit.value = true
      if (obj.value) await write(obj.value)
    },
  })
  const change = changing.run

  // The type and code are handed over once, so `format` keeps to the tag that the route named. The
  // callback moves the screen on to the new one.
  const format = useTagFormat(tagInfo.value, (tag) => {
    tagInfo.value = { type: tag.typeName, code: tag.code }
    obj.value = tag
  })

  // Going back ends the editing only if it began on this screen. A screen that was opened for
  // editing has no such step.
  useBackStep(() => canFinish.value && !startsEditing, finish)
  useScreen(() => {
    // Without the right to read, the room stays out of the header, and the general title and the
    // name of the zub stand in for it.
    const room = obj.value?.mayRead ? obj.value.room : undefined
    return {
      title: room?.name ?? t('smartTag', 'mobileTags'),
      subTitle: room?.above ?? zubs.getName(obj.value?.zubID ?? 0),
      back: true,
      action: canFinish.value && { title: t('Done', 'mobileApp'), run: finish },
      buttons:
        hasEditAccess.value && !isEditing.value
          ? [{ label: t('Edit', 'mobileTags'), icon: Pencil, run: () => (wantsEdit.value = true) }]
          : [],
      menu: [
        nfcListener.canWrite &&
          tagZubs().length > 0 && {
            label: t('smartTag multicreate', 'mobileTags'),
            icon: Layers,
            run: () => router.push('/mobileTagMultiCreate'),
          },
      ],
    }
  })

  return proxyRefs({
    obj,
    load,
    isEditing,
    isBusy: computed(() => changing.isBusy),
    format,

    // The answer is the updated tag itself, so this change needs no reload, unlike the ones below.
    setZubID: (zubID: number) =>
      change(async (tag) => (obj.value = await mobileTagsApi.setZubID(tag, tagInfo.value, zubID))),
    link: (kind: LinkKind, ID: number) =>
      change((tag) => mobileTagsApi.addMetaObject(tag, tagInfo.value, kind, ID).then(reload)),
    unlink: (kind: LinkKind, ID: number) =>
      change((tag) => mobileTagsApi.deleteMetaObject(tag, kind, ID).then(reload)),

    resetTag: async (): Promise<void> => {
      const isSure = await askToConfirm({
        headline: appName(),
        text: t('Really delete this smartTag?', 'mobileTags'),
        cancel: t('Cancel', 'mobileTags'),
        confirm: t('Delete', 'mobileTags'),
        danger: true,
      })
      if (isSure) await change((tag) => mobileTagsApi.resetTag(tag).then(reload))
    },
  })
}
