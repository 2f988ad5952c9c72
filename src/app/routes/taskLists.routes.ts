/*
 * Builds the task lists from one screen, told apart by `area`.
 */
import { screen } from './screen'

const list = (path: string, area: string) =>
  screen(path, () => import('@/tasks/list/TaskListScreen.vue'), {
    waits: ['userSettings', 'zubGlobals'],
    keepOnQuery: true,
    props: { area },
  })

export default [
  list('/tasks', 'tasks'),
  list('/repair', 'repair'),
  list('/guest', 'guest'),
  list('/tmTool/:toolName', 'tmTool'),
]
