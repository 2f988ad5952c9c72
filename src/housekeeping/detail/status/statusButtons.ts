/*
 * Decides which buttons a member is offered for a work, from its status, the member's rights, the
 * settings and the variant. The kind of work picks the wording first. Then a few conditions are
 * worked out from status and rights, and each button is added to the primary or the secondary list
 * if its condition holds. Nothing is sent from here: a button only carries the data that whoever
 * handles the press needs to act on it.
 */
import { Check, CircleX, Eye, Pause, Play, RotateCcw, Tag, Undo2, type IconNode } from 'lucide'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettings } from '@/common/housekeeping/setup/setupState'
import { isFinished } from '@/common/housekeeping/status/statuses'
import { t } from '@/i18n/lang'
import type { LabelAction, RequestedStatus, WorkDetails } from '../detailApi'
import type { DetailVariant } from '../variants'
import { isAdditional, isWaiting } from '../workRules'

/**
 * The type tells which other fields exist. A status button names its work itself, because sending
 * back concerns the previous work and not the one on show.
 */
export type StatusButton = { text: string; icon: IconNode } & (
  | { type: 'status'; status: RequestedStatus; workID: number }
  | { type: 'observe' }
  | { type: 'label'; label: LabelRecord; action: LabelAction; isOnReservation: boolean }
)

interface Rules {
  variant: DetailVariant
  settings: BasicSettings
  /** The work can be started only by scanning a tag. */
  needsTag: boolean
}

/**
 * Any routine type without a case of its own, such as ppm, gets the neutral wording.
 */
function textsOf(kind: string): Record<'start' | 'reopen' | 'done' | 'abort', string> {
  switch (kind) {
    case 'housekeeping':
      return {
        start: t('Start cleaning', 'housekeeping'),
        reopen: t('Dirty', 'housekeeping'),
        done: t('Clean', 'housekeeping'),
        abort: t('Abort cleaning', 'housekeeping'),
      }
    case 'additional':
      return {
        start: t('Start task', 'housekeeping'),
        reopen: t('Reopen task', 'housekeeping'),
        done: t('Task completed', 'housekeeping'),
        abort: t('Abort cleaning', 'housekeeping'),
      }
    case 'inspection':
      return {
        start: t('Start inspecting', 'housekeeping'),
        reopen: t('Not inspected', 'housekeeping'),
        done: t('Inspected', 'housekeeping'),
        abort: t('Abort inspection', 'housekeeping'),
      }
    default:
      return {
        start: t('Start', 'housekeeping'),
        reopen: t('Reopen work', 'housekeeping'),
        done: t('Done', 'housekeeping'),
        abort: t('Abort', 'housekeeping'),
      }
  }
}

/**
 * The labels that can be switched off, then those that can be switched on, each in the reverse of the server's order.
 */
function labelButtonsOf(details: WorkDetails, variant: DetailVariant) {
  const toButton = (action: LabelAction) => (label: LabelRecord) => {
    // Own text of nothing but spaces is trimmed to an empty string, and the || below then falls
    // back to the variant's wording.
    const ownText = label.options[`${action}ButtonText`]?.trim() ?? ''
    // This flag does two jobs: it makes the label urgent in statusButtonsOf, and it tells the
    // press handler to switch the label on the reservation instead of on the work.
    const isOnReservation = variant.guestsMayDecline && label.role === 'greenOption'
    const text = ownText || variant.labelText(label, action)
    return { type: 'label', text, icon: Tag, label, action, isOnReservation } as const
  }
  return [
    ...details.activateableLabels.map(toButton('activate')),
    ...details.deactivateableLabels.map(toButton('deactivate')),
  ].reverse()
}

/** What the member is offered for the work as it stands. */
export function statusButtonsOf(details: WorkDetails, { variant, settings, needsTag }: Rules) {
  const { work, canChangeStatus, canSetWorkStatus } = details
  const { workStatus, previousWork } = work
  // Extra work counts as additional whatever its routine. An inspection with that flag therefore
  // follows hideStartCleaningButton below, not the setting for inspections.
  const kind = isAdditional(work, variant) ? 'additional' : work.routineType
  const texts = textsOf(kind)
  // A needed tag overrules the setting, since the start must stay on offer. A setting that is
  // missing hides nothing.
  const hidesStart =
    !needsTag &&
    settings[kind === 'inspection' ? 'hideStartInspectingButton' : 'hideStartCleaningButton'] === true
  const isRunning = workStatus === 'in_progress'
  const isPaused = workStatus === 'paused'
  // A declined cleaning counts as not begun for finishing only. The start below asks isWaiting
  // alone, so with the start hidden such a work offers Clean, and otherwise no start.
  const isNotBegun = isWaiting(workStatus) || (variant.guestsMayDecline && workStatus === 'no_cleaning')

  // Gives a list of one button or none, so that the lists below can spread each offer in its place
  // without branching.
  const offer = (
    isOffered: boolean,
    status: RequestedStatus,
    text: string,
    icon: IconNode,
    workID = work.ID,
  ): StatusButton[] => (isOffered ? [{ type: 'status', status, text, icon, workID }] : [])

  // A work that has not begun can be finished directly only where no start is on offer: it is
  // hidden, or the member may not set the work status. Otherwise it has to be started first.
  const mayFinish = canChangeStatus && (isRunning || (isNotBegun && (hidesStart || !canSetWorkStatus)))
  // Hiding the start does not touch a paused work, which could not be resumed without it.
  const mayStart = canSetWorkStatus && (isPaused || (isWaiting(workStatus) && !hidesStart))
  const maySendBack = canChangeStatus && isFinished(previousWork?.workStatus)
  const labels = labelButtonsOf(details, variant)
  const urgentLabels = labels.filter(({ label, isOnReservation }) => isOnReservation || label.role === 'rush')

  const primary: StatusButton[] = [
    ...urgentLabels,
    ...offer(mayFinish, 'done', texts.done, Check),
    ...offer(canChangeStatus && isFinished(workStatus), 'open', texts.reopen, RotateCcw),
    ...offer(mayStart, 'in_progress', texts.start, Play),
    ...offer(canSetWorkStatus && isRunning, 'paused', t('Pause', 'housekeeping'), Pause),
    ...offer(maySendBack, 'rework', t('Regress', 'housekeeping'), Undo2, previousWork?.ID),
  ]
  // The filter compares by identity, which works because urgentLabels holds the very objects of
  // labels. Each label thus lands in exactly one of the two lists.
  const secondary: StatusButton[] = [
    ...labels.filter((button) => !urgentLabels.includes(button)),
    ...offer(isPaused || (isRunning && canChangeStatus), 'abort', texts.abort, CircleX),
  ]
  if (!details.isObserver) secondary.push({ type: 'observe', text: t('Observe', 'housekeeping'), icon: Eye })
  return { primary, secondary }
}
