import type { RouteLocationRaw } from 'vue-router'
import { router } from '@/core/navigation/router'
import { toFlag } from '@/lib/wire'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import type { TemplateKind } from '../kinds'
import type { TemplateRecord } from '../templateRecord'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    /** Of "editDraft": the draft to continue. */
    draft?: TemplateRecord
  }
}

interface DraftForm {
  kind: TemplateKind
  /** The other names under which the server lists drafts of the kind. */
  aliases?: string[]
  area: string
  create?: string
  /** The `type` that the task form reads from its address. */
  type?: string
}

const FORMS: DraftForm[] = [
  { kind: 'handover', area: 'handovers' },
  { kind: 'news', area: 'news' },
  { kind: 'idea', area: 'ideas' },
  { kind: 'article', area: 'handbooks' },
  { kind: 'task', aliases: ['TASK_TEMPLATE', 'TODO_TEMPLATE'], area: 'tasks', type: 'TASK' },
  { kind: 'walk', aliases: ['walkthrough', 'WALK_TEMPLATE'], area: 'walk', type: 'WALK' },
  { kind: 'inspection', aliases: ['INSPECTION_TEMPLATE'], area: 'walk', type: 'INSPECTION' },
  {
    kind: 'calendar',
    aliases: ['event', 'EVENT', 'CALENDAR_TEMPLATE'],
    area: 'calendar',
    create: 'createApp',
  },
]

export function formOf({ itemType }: TemplateRecord): DraftForm | undefined {
  return FORMS.find(({ kind, aliases }) => kind === itemType || aliases?.includes(itemType))
}

/** Where a draft is continued. A draft of an edit opens the edit route of its hidden item. */
export function routeForDraft(record: TemplateRecord, draftIntentID: string): RouteLocationRaw | undefined {
  const form = formOf(record)
  if (!form) return undefined
  const { kind, area, create = 'create', type } = form
  const mode = record.options.editMode === 'future' ? 'future' : 'onlyMe'
  const occurrence = type !== undefined || kind === 'calendar' ? `/0/${mode}` : ''
  const zubID = record.draft?.zubID ? record.draft.zubID : record.zubID
  return {
    path: toFlag(record.options.isEdit)
      ? `/${area}/edit/${record.itemID}${occurrence}`
      : `/${area}/${create}/${zubID}`,
    query: {
      ...(type && { type }),
      ...(kind === 'article' && { categoryID: record.draft?.categoryID ?? 0 }),
      draftIntentID,
    },
  }
}

/** Continues it, with what was left of its form on this phone. */
export async function openDraft(draft: TemplateRecord): Promise<void> {
  const intent = quivoraIntent.create('editDraft', { draft })
  const route = routeForDraft(draft, intent.id)
  if (route) await router.push(route)
  else intent.reject('cancel')
}
