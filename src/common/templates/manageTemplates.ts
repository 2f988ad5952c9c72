import { routeParams } from '@/core/navigation/routeParams'
import { t } from '@/i18n/lang'
import { chooseOne } from '@/ui/dialogs/sheets'
import { templatesEnabled, type TemplateKind } from './kinds'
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

/**
 * Opens the templates of a list's kind, or of one of the whole task family ("tm"). They are written on a desktop; the
 * phone browses and deletes them.
 */
export async function manageTemplates(kind: TemplateKind | 'tm'): Promise<void> {
  const managed = kind === 'tm' ? await chooseTaskKind() : kind
  if (!managed) return
  await templates.openTemplateSelectModal(
    managed,
    { isEditing: true, cannotCreate: true },
    routeParams.id('zubID') ?? undefined,
    routeParams.id('templateCategoryID') ?? undefined,
  )
}
