import { computed, proxyRefs, shallowRef, watch } from 'vue'

/** What a typed text stands for, or why the field cannot take it. */
export type Reading<Value> = { value: Value } | { problem: string }

interface TypedValueOptions<Value> {
  value: () => Value
  /** What the field shows until somebody types. */
  text: () => string
  /** `before` is the value before the member began to type. */
  read: (text: string, before: Value) => Reading<Value>
  /** `isDone` once the field has been left. */
  change: (value: Value, isDone: boolean) => void
}

/**
 * A field whose text stands for a time or a number. What is typed stays untouched until the field is left. A text that
 * cannot be read leaves the value as it was, and the field says so. With `attrs` on its control, nothing around it is
 * saved before that has been mended (`errorsInSight`).
 */
export function useTypedValue<Value>({ value, text, read, change }: TypedValueOptions<Value>) {
  const typing = shallowRef<{ text: string; before: Value }>()
  const isLeft = shallowRef(false)
  const reading = computed(() => typing.value && read(typing.value.text, typing.value.before))
  const problem = computed(() =>
    reading.value && 'problem' in reading.value ? reading.value.problem : undefined,
  )

  function tell(isDone: boolean): void {
    if (!typing.value || !reading.value) return
    const wanted = 'value' in reading.value ? reading.value.value : typing.value.before
    // Whoever types what is there already has set it all the same.
    if (wanted !== value() || (isDone && typing.value.text.trim())) change(wanted, isDone)
  }

  function enter(typed: string): void {
    typing.value = { text: typed, before: typing.value ? typing.value.before : value() }
    isLeft.value = false
    tell(false)
  }

  function leave(): void {
    isLeft.value = true
    tell(true)
    if (!problem.value) typing.value = undefined
  }

  // Something else may set the value too, such as a slider.
  watch(text, () => isLeft.value && (typing.value = undefined))

  return proxyRefs({
    text: computed(() => typing.value?.text ?? text()),
    error: computed(() => (isLeft.value ? problem.value : undefined)),
    attrs: computed(() => ({ 'data-mistyped': problem.value ? '' : undefined })),
    enter,
    leave,
  })
}
