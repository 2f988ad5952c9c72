/*
 * Builds the detail routes of the task areas from one screen.
 */
import { screen } from './screen'

/**
 * Without a `type` the prop is undefined, as for `/tmTool`, where `:toolName` in the address names
 * the tool.
 */
const detail = (listPath: string, type?: string) =>
  screen(`${listPath}/detail/:taskID/:dayID`, () => import('@/tasks/detail/TaskDetailScreen.vue'), {
    waits: ['zubGlobals'],
    keepOnQuery: true,
    props: { type },
  })

export default [
  detail('/tasks', 'TASK'),
  detail('/repair', 'REPAIR'),
  detail('/guest', 'GUEST'),
  detail('/tmTool/:toolName'),
]
