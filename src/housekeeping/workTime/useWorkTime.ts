/*
 * Connects the work time buttons to the server. The entries are loaded when the settings offer a
 * button; the buttons are worked out from them, and a press runs through asking, sending and
 * reloading. The buttons thus follow the reloaded entries and are not switched locally.
 */
import { computed, proxyRefs, type Ref } from 'vue'
import type { BasicSettings } from '@/common/housekeeping/setup/setupState'
import { useItemAction } from '@/common/item/useItemAction'
import { missing, there } from '@/core/errors/outcome'
import { useLoad } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import { alert } from '@/shell/screen/alert'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { getWorkTimes, setWorkTime, type WorkTimeChange } from './workTimeApi'
import { isOpenWorkTime, workTimeButtonsOf, type WorkTimeButton } from './workTimeRules'

const CHANGES: Record<WorkTimeButton, WorkTimeChange> = {
  startWork: { type: 'work', state: 'start' },
  endWork: { type: 'work', state: 'end' },
  startBreak: { type: 'pause', state: 'start' },
  endBreak: { type: 'pause', state: 'end' },
}

function tellFailure(failure: unknown): void {
  console.error('Work time:', failure)
  void alert(t('There was an error saving your work time, please contact the support.', 'housekeeping'))
}

function confirmHandOver(): Promise<boolean> {
  return askToConfirm({
    headline: t('End work for today', 'admin'),
    text: t('End work for today and transfer tasks to next shift?', 'housekeeping'),
    cancel: t('Cancel', 'admin'),
    confirm: t('End work', 'admin'),
    danger: true,
  })
}

/** The member's shift and breaks. `reloadWork` is called when a change has moved work to or from them. */
export function useWorkTime(settings: Readonly<Ref<BasicSettings>>, reloadWork: () => Promise<void>) {
  const isOffered = computed(() =>
    Boolean(settings.value.enableWorkTimeButtons || settings.value.enableBreakTimeButtons),
  )
  // With neither button enabled, no request is made and the data stay undefined, which leaves
  // `buttons` empty.
  const times = useLoad(() => (isOffered.value ? getWorkTimes() : Promise.resolve(undefined)), isOffered)

  const change = useItemAction(
    {
      // Only ending a shift under `activateShiftOption` needs a yes, since it passes tasks on to
      // the next shift. Other presses go straight ahead.
      ask: (button: WorkTimeButton) =>
        button === 'endWork' && settings.value.activateShiftOption
          ? confirmHandOver()
          : Promise.resolve(true),
      send: (button) => setWorkTime(CHANGES[button]),
      // Reads the entries afresh to see whether the change took hold: a start did if an entry of
      // that type is open now, an end did if none is. The entries do not tell whether work has
      // moved, so `reloadWork` is set to true to be sure.
      async findOut(button) {
        const { type, state } = CHANGES[button]
        const isOpen = (await getWorkTimes()).some((time) => time.type === type && isOpenWorkTime(time))
        return isOpen === (state === 'start') ? there({ reloadWork: true }) : missing
      },
      isStep: true,
      // The entries are reloaded after each change, the work only where the answer asks for it.
      // Both run side by side.
      after: (_, answer) => Promise.all([times.reload(), answer.reloadWork && reloadWork()]),
    },
    tellFailure,
  )

  // `proxyRefs` lets callers read the fields without `.value`. `isOffered` holds during the first
  // load and turns false if that fails with no data. Entries that are already there keep it true.
  return proxyRefs({
    /** Not where the state is unknown: that would leave a gap above the rooms. */
    isOffered: computed(() => isOffered.value && Boolean(times.data.value ?? !times.failure.value)),
    buttons: computed(() => (times.data.value ? workTimeButtonsOf(times.data.value, settings.value) : [])),
    isBusy: computed(() => change.isBusy),
    press: change.run,
    reload: times.reload,
  })
}
