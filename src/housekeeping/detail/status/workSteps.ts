import { Nfc } from 'lucide'
import type { DetailStep } from '@/shell/detail/detailStep'
import type { StatusButton } from './statusButtons'

/** What an inspector decides comes before what only interrupts the work. */
const ORDER = ['done', 'in_progress', 'open', 'rework', 'paused']
const FORWARD = ['done', 'in_progress']

/** The changes of status as steps of the detail. None stands out for a room that is not to be cleaned. */
export function workSteps(
  buttons: readonly StatusButton[],
  { needsTag, isDue }: { needsTag: boolean; isDue: boolean },
  press: (button: StatusButton) => unknown,
): DetailStep[] {
  return buttons
    .filter((button) => button.type === 'status')
    .sort((a, b) => ORDER.indexOf(a.status) - ORDER.indexOf(b.status))
    .map((button, index) => ({
      label: button.text,
      icon: needsTag && button.status === 'in_progress' ? Nfc : button.icon,
      isNext: isDue && index === 0 && FORWARD.includes(button.status),
      run: () => press(button),
    }))
}
