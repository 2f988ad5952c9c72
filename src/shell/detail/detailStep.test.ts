/*
 * Checks how steps are shared out between bar and menu, comparing their labels in order.
 */
import { expect, it } from 'vitest'
import { placeSteps } from './detailStep'

const step = (label: string) => ({ label, danger: label === 'Discard', run: () => undefined })
const labels = (steps: { label: string }[]) => steps.map(({ label }) => label).join()

// The bar holds two, so "Remind" moves to the menu; "Discard" goes there even when the bar is
// empty.
it.each([
  [['Accept'], 'Accept', ''],
  [['Complete', 'Pause', 'Remind'], 'Complete,Pause', 'Remind'],
  [['Accept', 'Discard'], 'Accept', 'Discard'],
  [['Discard'], '', 'Discard'],
])('puts %j into the bar and the menu', (offered, bar, menu) => {
  const { inBar, inMenu } = placeSteps(offered.map(step))
  expect([labels(inBar), labels(inMenu)]).toEqual([bar, menu])
})
