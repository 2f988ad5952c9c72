import type { ListController } from './useList'

/** What the views need of a list controller, whatever its answers look like. */
export type ListView<Item extends object> = Omit<ListController<Item>, 'answers'>
