/*
 * Builds the header menu of the handbook list as a computed array. The caller hands in getters,
 * not values, so the menu follows the zub, category and entries on show. An entry the member may
 * not use leaves a falsy value in its place in the array.
 */
import { BookDown, FileDown, FolderTree, LayoutTemplate, SquareCheckBig } from 'lucide'
import { computed } from 'vue'
import { manageTemplates } from '@/common/templates/manageTemplates'
import { templates } from '@/common/templates/templates'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { t } from '@/i18n/lang'
import { dialogs } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'

/**
 * Each dialog's component is behind a dynamic import, so that its code need not come with the
 * menu.
 */
const CategoriesDialog = lazyDialog(() => import('../categories/CategoriesDialog.vue'))
const FileImportDialog = lazyDialog(() => import('../import/FileImportDialog.vue'))
const WikiImportDialog = lazyDialog(() => import('../import/WikiImportDialog.vue'))

interface HandbookPlace {
  /** The zub whose handbook is on show. */
  zubID: () => number
  /**
   * Null where no category is picked, as at the top level.
   */
  categoryID: () => number | null
  hasEntries: () => boolean
  select: () => unknown
}

/** What the handbook's header offers beside reading. */
export function useHandbookMenu({ zubID, categoryID, hasEntries, select }: HandbookPlace) {
  return computed(() => {
    // Asked for the zub on show, as both imports go into its handbook. Managing categories is
    // asked below without a zub.
    const mayManage = rights.hasAccess(zubID(), 'handbook', 'category')
    return [
      rights.hasAccess(zubID(), 'handbook', 'write') &&
        hasEntries() && { label: t('Select entries', 'handbook'), icon: SquareCheckBig, run: select },
      rights.hasSomeAccess('handbook', 'category') && {
        label: t('Manage categories', 'handbook'),
        icon: FolderTree,
        // The getters are read on the click, so the dialog gets the category of that moment; null
        // becomes undefined.
        run: () => dialogs.open(CategoriesDialog, { catId: categoryID() ?? undefined }),
      },
      templates.canManageTemplates('article', zubID()) && {
        label: t('Manage templates', 'templates'),
        icon: LayoutTemplate,
        run: () => manageTemplates('article'),
      },
      mayManage && {
        label: t('Import articles', 'article'),
        icon: FileDown,
        run: () => dialogs.open(FileImportDialog, { zubId: zubID() }),
      },
      mayManage &&
        user.hasProduct('confluenceArticlesImport', zubGlobals.zub?.ID) && {
          label: t('Import from the wiki', 'article'),
          icon: BookDown,
          run: () => dialogs.open(WikiImportDialog, { zubId: zubID() }),
        },
    ]
  })
}
