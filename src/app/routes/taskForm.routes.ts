/*
 * Leads the addresses for creating, editing and setting up tasks to one form. It gets no fixed
 * props, so the address alone tells these cases apart.
 */
import { screen } from './screen'

/**
 * Parameters ending in `?` may be left out.
 */
export default [
  '/tasks/create/:zubID',
  '/tasks/create/:zubID/roomLocation/:roomLocation',
  '/tasks/edit/:taskID/:dayID/:editMode?',
  '/walk/create/:zubID',
  '/walk/edit/:taskID/:dayID/:editMode?',
  '/walk/setup/:taskID/:dayID/:editMode?',
  '/repair/create/:zubID/:type/:locationID?',
  '/repair/edit/:taskID/:dayID/:type',
  '/guest/create/:zubID/:type/:locationID?',
  '/guest/edit/:taskID/:dayID/:type',
  '/tmTool/:toolName/create/:zubID/:locationID?',
  '/tmTool/:toolName/edit/:taskID/:dayID',
].map((path) => screen(path, () => import('@/tasks/form/TaskFormScreen.vue')))
