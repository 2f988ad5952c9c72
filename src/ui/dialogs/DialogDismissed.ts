/** The reason of a dialog that ended because the screen under it was left. */
export const SCREEN_LEFT = 'screen left'

/** The member left a dialog without an answer. That is a choice, not a failure, and is never reported. */
export class DialogDismissed extends Error {
  override readonly name = 'DialogDismissed'

  constructor(readonly reason: string) {
    super(reason)
  }
}

/** The dialog's result, or undefined when it was dismissed. Real failures still reject. */
export async function unlessDismissed<Result>(dialog: {
  result: Promise<Result>
}): Promise<Result | undefined> {
  try {
    return await dialog.result
  } catch (error) {
    if (error instanceof DialogDismissed) return undefined
    throw error
  }
}
