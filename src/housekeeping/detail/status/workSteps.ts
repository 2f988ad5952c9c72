import { Nfc } from 'lucide'
import type { DetailStep } from '@/shell/detail/detailStep'
import type { StatusButton } from './statusButtons'

/** What an inspector decides comes before what only interrupts the work. */
const ORDER = ['done', 'in_progress', 'open', 'rework', 'paused']
const FORWARD = ['done', 'in_progress']

interface Circumstances {
  /** The work is started by scanning a tag. */
  needsTag: boolean
  /** The guests want nobody in the room, so no step stands out. */
  isUnwanted: boolean
}

/** The changes of status as steps of the detail. */
export function workSteps(
  buttons: readonly StatusButton[],
  { needsTag, isUnwanted }: Circumstances,
  press: (button: StatusButton) => unknown,
): DetailStep[] {
  return buttons
    .filter((button) => button.type === 'status')
    .sort((a, b) => ORDER.indexOf(a.status) - ORDER.indexOf(b.status))
    .map((button, index) => ({
      label: button.text,
      icon: needsTag && button.status === 'in_progress' ? Nfc : button.icon,
      isNext: !isUnwanted && index === 0 && FORWARD.includes(button.status),
      run: () => press(button),
    }))
}
