/*
 * Drives the dialog that lists an article's versions, where they can be ticked, compared, opened,
 * deleted or restored. Ticks are kept as version numbers and matched against the loaded list, so
 * that only listed versions count. Each finished action hands its result to `close`; deleting and
 * restoring report just that something changed.
 */
import { computed, proxyRefs, ref } from 'vue'
import { useItemAction } from '@/common/item/useItemAction'
import { thereIf } from '@/core/errors/outcome'
import { useAction } from '@/core/errors/useAction'
import { useLoad } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import { toggled } from '@/lib/collections/toggled'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { ArticleRecord, ArticleVersionRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'

/** What the article's screen is to show, or that its versions have changed. */
export type VersionsResult = { version: ArticleVersionRecord; comparison?: string } | 'changed'

export interface ArticleVersionsProps {
  article: ArticleRecord
  hasDeleteRights: boolean
  /** Starts with the minor versions shown. */
  showAllVersions?: boolean
}

export function useArticleVersionsCtrl(
  { article, hasDeleteRights, showAllVersions = false }: ArticleVersionsProps,
  close: (result: VersionsResult) => void,
) {
  /** Version numbers. */
  const selected = ref<number[]>([])
  // What the next load is to ask for. What the list really holds is told by `withMinor` in the
  // loaded answer.
  let isAsked = showAllVersions

  // Of overlapping requests the latest wins.
  const load = useLoad(async () => {
    // Copied before the request, so that a switch made while it runs cannot mislabel its answer.
    const withMinor = isAsked
    const versions = await handbooks.getArticleVersions(article, { onlyNewVersions: !withMinor })
    return { versions, withMinor }
  })
  const versions = computed(() => load.data.value?.versions ?? [])

  async function showSubversions(): Promise<void> {
    // Turns round what is loaded, not what was last asked: two quick clicks on a list without
    // minor versions both ask for them.
    isAsked = !load.data.value?.withMinor
    await load.reload()
  }

  /** In the order in which they were ticked. A minor version that is hidden again does not count. */
  const picked = computed(() =>
    selected.value.flatMap((number) => versions.value.find(({ version }) => version === number) ?? []),
  )

  const compare = useAction(async () => {
    // The order of ticking decides which version is compared with which. Fewer than two picks do
    // nothing.
    const [first, second] = picked.value
    if (!first || !second) return
    const comparison = await handbooks.compareArticleVersions(article, first.version, second.version)
    close({ version: article.curentVersion, comparison })
  })

  const show = useAction(async ({ version }: ArticleVersionRecord) => {
    // Fetches this one version again, this time with its text. An empty answer leaves the dialog
    // open.
    const [shown] = await handbooks.getArticleVersions(article, { versionNumber: version, withText: true })
    if (shown) close({ version: shown })
  })

  /** The IDs of those that nobody has marked for deletion. */
  async function versionsInForce(): Promise<number[]> {
    const all = await handbooks.getArticleVersions(article, { onlyNewVersions: false })
    // An empty array vanishes in flatMap: of IDs 8 and 9, with 9 marked for deletion, only 8
    // remains.
    return all.flatMap(({ ID, trashUserID }) => (trashUserID ? [] : ID))
  }

  const deleteSelected = useItemAction({
    ask: () =>
      askToConfirm({
        headline: t('Delete article version(s)', 'handbook'),
        text: t('Really want to delete the selected article version(s)?', 'handbook'),
        confirm: t('Delete', 'handbook'),
        danger: true,
      }),
    send: () =>
      handbooks.deleteVersions(
        article,
        picked.value.map(({ ID }) => ID),
      ),
    // Looks at a fresh list, minor versions included. The deletion counts as done only if none of
    // the picked versions is still in force; with 8 and 9 picked, finding 9 is enough to deny it.
    async findOut() {
      const inForce = await versionsInForce()
      return thereIf(!picked.value.some(({ ID }) => inForce.includes(ID)))
    },
    after: () => close('changed'),
  })

  const activate = useItemAction({
    ask: (_: ArticleVersionRecord) =>
      askToConfirm({
        headline: t('Cancel deletion article version', 'handbook'),
        text: t('Really want to cancel deletion of the article version?', 'handbook'),
        confirm: t('Cancel deletion', 'handbook'),
        danger: true,
      }),
    send: ({ ID }) => handbooks.activateVersion(article, ID),
    // The reverse of the check for deletion: the version must be in force again.
    findOut: async ({ ID }) => thereIf((await versionsInForce()).includes(ID)),
    after: () => close('changed'),
  })

  return proxyRefs({
    load,
    versions,
    /** Whether the minor versions are listed. It changes only along with the list. */
    subversionsShow: computed(() => load.data.value?.withMinor ?? false),
    showSubversions,
    selected,
    // Takes the version number, not the ID; deletion looks up the IDs through `picked`.
    toggle: (version: number) => void (selected.value = toggled(selected.value, version)),
    mayCompare: computed(() => picked.value.length === 2),
    mayDelete: computed(
      () =>
        hasDeleteRights &&
        picked.value.length > 0 &&
        picked.value.every(({ version }) => version !== article.curentVersion.version),
    ),
    compare: proxyRefs(compare),
    show,
    deleteSelected,
    activate,
  })
}
