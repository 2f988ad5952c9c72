import type { TaskFormRecord } from '@/tasks/form/model/formRecord'

export interface FormCase {
  name: string
  /** The addresses of a new item and of the stored one with the ID 40. */
  create: string
  edit: string
  /** Gives the form's controller, from the modules of the present run of the app. */
  open: () => Promise<() => OpenForm>
  /** Where a stored item is read, and under which name its answer has it. */
  read: string
  as: string
  /** What a member enters beside title, text and recipients. */
  entered: Partial<Pick<TaskFormRecord, 'public' | 'priority'>>
  /** Its kind has templates. */
  template?: string
}

interface OpenForm {
  form: object & { recipientList: readonly object[] }
  uploadApi: { visible: readonly { title: string }[]; attach: (file: string) => void }
  frame: {
    start: { isLoading: { value: boolean } }
    templates: { switchTemplate: (templateID: number) => Promise<void>; template: { value: object | null } }
  }
}

const openTask = async () => (await import('@/tasks/form/useTasksCreateCtrl')).useTasksCreateCtrl
const family = (type: string, template?: string): FormCase => ({
  name: type,
  create: `/tasks/create/5?type=${type}`,
  edit: `/tasks/edit/40/0?type=${type}`,
  open: openTask,
  read: 'tasks2/detail',
  as: 'event',
  entered: { public: 0, priority: 'high' },
  template,
})
const posts = (kind: 'news' | 'idea' | 'handover', area: string): FormCase => ({
  name: kind,
  create: `/${area}/create/5`,
  edit: `/${area}/edit/40`,
  open: async () => {
    const { usePostFormCtrl } = await import('@/posts/form/usePostFormCtrl')
    return () => usePostFormCtrl(kind)
  },
  read: `${kind === 'idea' ? 'ideas' : kind}.json/40`,
  as: kind,
  entered: { public: 0 },
  template: kind,
})

/** Every form of an item. */
export const formCases: FormCase[] = [
  family('TASK', 'task'),
  family('WALK', 'walk'),
  family('INSPECTION', 'inspection'),
  family('REPAIR'),
  family('GUEST'),
  family('TOOL1'),
  {
    ...family('EVENT', 'calendar'),
    create: '/calendar/createApp/5',
    edit: '/calendar/edit/40/0',
    open: async () => (await import('@/calendar/form/useEventFormCtrl')).useEventFormCtrl,
    read: 'calendar2/detail',
    entered: { public: 0 },
  },
  posts('news', 'news'),
  posts('idea', 'ideas'),
  posts('handover', 'handovers'),
  {
    name: 'article',
    create: '/handbooks/create/5?categoryID=61',
    edit: '/handbooks/edit/40',
    open: async () => (await import('@/handbook/form/useArticleFormCtrl')).useArticleFormCtrl,
    read: 'article.json/40',
    as: 'article',
    entered: {},
    template: 'article',
  },
]
