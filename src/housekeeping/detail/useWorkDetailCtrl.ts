/*
 * Wires up everything a shown work needs and hands it to the view as one object. The context made
 * from the source is shared by the scan, the checklists, the status changes and the other changes,
 * so all of them see the same details. Buttons are computed from these details, and their primary
 * status buttons become steps, divided between the bar and the menu. Pressing one goes through
 * press to the status or to the other changes. The minibar has a load of its own, which follows
 * that of the details.
 */
import { computed, proxyRefs, watch } from 'vue'
import { user } from '@/core/session/user'
import { placeSteps } from '@/shell/detail/detailStep'
import { minibarPage } from '../minibar/minibarPage'
import { useMinibarCtrl } from '../minibar/useMinibarCtrl'
import { useWorkChanges } from './changes/useWorkChanges'
import { workMenu } from './changes/workMenu'
import { useWorkChecklists } from './checklists/useWorkChecklists'
import { followUpActions } from './entries/createTm'
import { usePanels } from './panels/usePanels'
import { statusButtonsOf, type StatusButton } from './status/statusButtons'
import { workSteps } from './status/workSteps'
import { useNfcStart } from './status/useNfcStart'
import { useStatusChanges } from './status/useStatusChanges'
import { fullUnitName } from '../works/workFacts'
import { createWorkContext, type WorkSource } from './workContext'
import { noCleaningReasonOf } from './workRules'

/** A work of housekeeping or of preventive maintenance, once it is there: its panels and all that changes it. */
export function useWorkDetailCtrl(source: WorkSource) {
  const context = createWorkContext(source)
  const { details, work, variant, settings } = context

  // The status is created further down, because it needs nfc and checklists itself. That works
  // only while these callbacks run after the set-up; called during it, they would reach a constant
  // that has no value yet.
  const nfc = useNfcStart(context, () => void status.startOnce())
  const checklists = useWorkChecklists(context, nfc, {
    onAnswered() {
      // An answer starts an open work or resumes a paused one. In any other status it leaves the
      // status alone.
      if (['open', 'paused'].includes(work.value.workStatus)) void status.startOnce()
    },
    onCompleted: () => void status.offerDone(),
  })
  // The type is spelled out because the callbacks above refer to status while their results go
  // into making it, a circle that inference may not resolve.
  const status: ReturnType<typeof useStatusChanges> = useStatusChanges(context, nfc, checklists)
  const changes = useWorkChanges(context)

  // Read once, so the minibar stays with the unit, date and zub the work had at set-up, even if a
  // later load brings others.
  const { workUnit, date, zubID } = work.value
  const minibar = useMinibarCtrl({
    unitID: variant.hasRoomTools && context.hasProduct('minibar') ? workUnit.ID : 0,
    unitName: fullUnitName(work.value),
    date,
    zubID,
    page: minibarPage(work.value),
  })
  watch(details, () => void minibar.load.refresh())

  const { tabs, panel, panelWork } = usePanels(context, minibar)

  // The observer flag comes from the changes and replaces the one in the details, so that Observe
  // follows what the member has just done.
  const buttons = computed(() =>
    statusButtonsOf(
      { ...details.value, isObserver: changes.isObserver.value },
      { variant, settings: settings.value, needsTag: nfc.isRequired.value },
    ),
  )

  function press(button: StatusButton): Promise<unknown> {
    // The button's own workID is passed on, as sending back is aimed at the previous work.
    if (button.type === 'status') return status.markStatus(button.status, button.workID)
    if (button.type === 'observe') return changes.observe(true)
    return button.isOnReservation
      ? changes.toggleLabelforUnitstatus(button.label.ID, button.action)
      : changes.switchLabel(button.label.ID, button.action)
  }

  const noCleaning = computed(() => {
    if (!variant.guestsMayDecline || !context.isToday.value) return undefined
    // A missing setting makes this undefined and not false, hence the comparison with true below.
    const hasOption = user.hasProduct('qvNoCleaningOptions') && settings.value.allowNoCleaningStatus
    return noCleaningReasonOf(work.value, hasOption === true)
  })
  const steps = computed(() => {
    // Whoever is in the room already is to finish.
    const isUnwanted = noCleaning.value !== undefined && work.value.workStatus !== 'in_progress'
    // Labels among the primary buttons drop out in workSteps; the view gets them separately as
    // labelButtons.
    return placeSteps(workSteps(buttons.value.primary, { needsTag: nfc.isRequired.value, isUnwanted }, press))
  })
  // One change at a time for the whole detail: while either side is busy, the next step in the bar
  // shows it and the others there are disabled.
  const isBusy = computed(() => status.isBusy.value || changes.isBusy.value)

  const createActions = computed(() => followUpActions(context))
  // Steps without a place in the bar come first. A repair is left out, since the view gets it as
  // reportRepair.
  const menu = computed(() => [
    ...steps.value.inMenu,
    ...buttons.value.secondary.map((button) => ({
      label: button.text,
      icon: button.icon,
      run: () => press(button),
    })),
    ...createActions.value.filter(({ kind }) => kind !== 'repair'),
    ...workMenu(context, changes, minibar.mayUse && minibar.minibarList.length > 0),
  ])

  // Lets the view read the refs inside without .value. Taking a value out by destructuring would
  // cut it off from later changes.
  return proxyRefs({
    context,
    isToday: context.isToday,
    tabs,
    panel,
    panelWork,
    minibar,
    checklistsOf: checklists.of,
    noCleaning,
    progressWarning: status.progressWarning,
    steps: computed(() =>
      steps.value.inBar.map((step) => ({
        ...step,
        busy: isBusy.value && step.isNext,
        disabled: isBusy.value && !step.isNext,
      })),
    ),
    labelButtons: computed(() => buttons.value.primary.filter((button) => button.type === 'label')),
    isBusy,
    press,
    /** Stands on the screen itself: what a cleaner finds broken is best told at once. */
    reportRepair: computed(() => createActions.value.find(({ kind }) => kind === 'repair')),
    menu,
  })
}
