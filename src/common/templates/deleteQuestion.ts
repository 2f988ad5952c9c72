/*
 * Puts a yes-or-no question before a template's deletion, so that the request goes out only once
 * the member has agreed.
 */
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { TemplateKind } from './kinds'
import type { TemplateRecord } from './templateRecord'
import { deleteTemplate } from './templatesApi'

/** Whether the template was deleted. Rejects when the server does not confirm that. */
export async function openTemplateDeleteModal(
  kind: TemplateKind,
  template: TemplateRecord,
): Promise<boolean> {
  const isConfirmed = await askToConfirm({
    headline: t('Delete %title', 'templates', { '%title': template.title }),
    text: t('Do you really want do delete this template?', 'templates'),
    confirm: t('Delete', 'templates'),
    cancel: t('Cancel', 'templates'),
    danger: true,
  })
  // Awaited, so that a failed request rejects here and never reaches the caller as true. A
  // declined question gives false without any request.
  if (isConfirmed) await deleteTemplate(kind, template)
  return isConfirmed
}
