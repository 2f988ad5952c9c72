import { lightOrDark } from '@/lib/color/colors'
import type { Palette } from './palette'
import type { RoomStatuses } from './statuses'

/** The classes that colour an element by a work's status. */
export function workStatusClasses(work: { workStatus?: string; routineType?: string }): string[] {
  return [`w-a-l-s-${work.workStatus ?? ''}`, `w-a-l-s-rt-${work.routineType ?? ''}`]
}

/** The classes that colour an element by a room's statuses. */
export function roomStatusClasses(room: RoomStatuses): string[] {
  return [`qv-s-${room.housekeepingStatus ?? ''}`, `fo-s-${room.frontOfficeStatus ?? ''}`]
}

/** Selectors with the palette key of their colour, in the order of the sheet. */
const RULES: [selector: string, key: string][] = [
  ['.progress-bar-bottom.work-allocation-percentage', 'open'],
  ['.progress-bar-bottom .work-capacity-bar', 'done'],
  ['.progress-bar-bottom .work-capacity-bar-in_progress', 'in_progress'],
  ['.progress-bar-bottom .work-capacity-bar-cleaning-done', 'inspection_pending'],
  ['.progress-bar-bottom .work-capacity-bar-inspection-done', 'done'],
  ['.w-a-l-s-open', 'open'],
  ['.w-a-l-s-open.w-a-l-s-rt-inspection', 'inspection_pending'],
  ['.w-a-l-s-done', 'done'],
  ['.w-a-l-s-in_progress, .w-a-l-s-inProgress', 'in_progress'],
  ['.w-a-l-s-paused.w-a-l-s-rt-housekeeping, .w-a-l-s-paused.w-a-l-s-rt-inspection', 'paused'],
  ['.w-a-l-s-inspection_pending', 'inspection_pending'],
  ['.w-a-l-s-rework', 'rework'],
  ['.w-a-l-s-failed', 'failed'],
  ['.w-a-l-s-delay', 'delay'],
  ['.w-a-l-s-waiting', 'waiting'],
  ['.w-a-l-s-no_cleaning', 'no_cleaning'],
  ['.qv-s-dirty', 'open'],
  ['.qv-s-pickup', 'rework'],
  ['.qv-s-failed', 'failed'],
  ['.qv-s-clean', 'inspection_pending'],
  ['.qv-s-inspected', 'done'],
  ['.qv-s-out_of_service, .fo-s-out_of_service', 'out_of_service'],
  ['.qv-s-out_of_order, .fo-s-out_of_order', 'out_of_order'],
]

/** Each rule sets its text colour too, so that a text always suits the background that wins. */
function ruleOf(selector: string, key: string, color: string): string {
  const onLight = ['waiting', 'no_cleaning'].includes(key) ? 'var(--color-text-muted)' : 'var(--color-text)'
  const text = lightOrDark(color) === 'dark' ? '#fff' : onLight
  const weight = key.startsWith('out_of_') ? ' !important' : ''
  return `${selector} { background-color: ${color}${weight}; color: ${text}${weight}; }`
}

let sheet: HTMLStyleElement | undefined

/** Writes the palette into the document's one sheet of status colours. */
export function setColorCss(palette: Palette): void {
  const rules = RULES.flatMap(([selector, key]) => {
    const color = palette[key]
    return color ? ruleOf(selector, key, color) : []
  })
  const css = [...rules, ruleOf('.w-a-l-s-open.work-alloc-include', 'open', '#fff')].join('\n')
  sheet ??= document.head.appendChild(document.createElement('style'))
  if (sheet.textContent !== css) sheet.textContent = css
}
