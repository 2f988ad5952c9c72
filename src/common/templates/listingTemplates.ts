import { routeParams } from '@/core/navigation/routeParams'
import { templateCategories } from '@/core/reference/templateCategories'
import type { TreeNode } from '@/core/reference/tree'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { chooseOne } from '@/ui/dialogs/sheets'
import { correspondingProductIsActive, templatesEnabled, type TemplateKind } from './kinds'
import { templates } from './templates'

async function chooseTaskKind(): Promise<TemplateKind | undefined> {
  const kinds: { value: TemplateKind; label: string }[] = [
    { value: 'task', label: t('Tasks', 'tasks') },
    { value: 'walk', label: t('Walks', 'tasks') },
    { value: 'inspection', label: t('Inspections', 'tasks') },
  ]
  const options = kinds.filter(({ value }) => templatesEnabled(value))
  return options.length > 1
    ? chooseOne({ title: t('Manage templates', 'templates'), options })
    : options[0]?.value
}

/** What a list of that kind, or of the whole task family ("tm"), knows of templates. The look-ups are reactive. */
export function listingTemplates(kind: TemplateKind | 'tm') {
  const treeKind = kind === 'tm' || kind === 'calendar' ? undefined : kind

  return {
    /** The category trees that the list can be filtered by. */
    get catTree(): TreeNode[] {
      if (!treeKind) return []
      return user
        .getSortedZubs()
        .filter(({ ID }) => correspondingProductIsActive(kind, ID))
        .flatMap(({ ID }) => templateCategories.get(ID, treeKind) ?? [])
    },

    getCategoryPathString(categoryID: number): string {
      const path = (treeKind && templateCategories.getPath(categoryID, treeKind)) ?? []
      return path
        .filter(({ level }) => level > 1)
        .map(({ name }) => name)
        .join(' > ')
    },

    /** Templates are written on a desktop; the phone browses and deletes them. */
    async manageTemplates(): Promise<void> {
      const managed = kind === 'tm' ? await chooseTaskKind() : kind
      if (!managed) return
      await templates.openTemplateSelectModal(
        managed,
        { isEditing: true, cannotCreate: true },
        routeParams.id('zubID') ?? undefined,
        routeParams.id('templateCategoryID') ?? undefined,
      )
    },
  }
}
