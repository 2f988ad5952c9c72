import type { OpenDialog } from '../dialogs'

/** The element that takes the bars of a screen or a dialog. */
export const dockIdOf = (dialog: OpenDialog | undefined) => (dialog ? `dock-${dialog.id}` : 'dock')
