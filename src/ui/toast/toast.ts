import { shallowRef, toValue } from 'vue'
import { appLock } from '@/lib/appLock'

export interface ToastOptions {
  /** One way to react, such as "Undo". */
  action?: { label: string; run: () => unknown }
  /** Milliseconds; by default long enough to read the text. */
  duration?: number
}

/** A function is asked anew whenever what it reads changes, as when the language does. */
type Text = string | (() => string)

interface Toast extends ToastOptions {
  id: number
  text: Text
  kind: 'plain' | 'success' | 'error'
}

const current = shallowRef<Toast>()
let timer: ReturnType<typeof setTimeout> | undefined
let lastId = 0

function hide(): void {
  clearTimeout(timer)
  current.value = undefined
}

function present(kind: Toast['kind'], text: Text, options: ToastOptions = {}): () => void {
  const id = ++lastId
  appLock.afterwards(() => {
    hide()
    current.value = { ...options, id, text, kind }
    const shortest = options.action || kind === 'error' ? 6000 : 3000
    timer = setTimeout(hide, options.duration ?? Math.max(shortest, toValue(text).length * 60))
  })
  return () => {
    if (current.value?.id === id) hide()
  }
}

/**
 * A short message at the bottom of the screen. A new one takes the place of the last. Each returns the function that ends
 * it early.
 */
export const toast = {
  show: (text: Text, options?: ToastOptions) => present('plain', text, options),
  success: (text: Text, options?: ToastOptions) => present('success', text, options),
  error: (text: Text, options?: ToastOptions) => present('error', text, options),
  hide,
  get current(): (Toast & { text: string }) | undefined {
    return appLock.isOn || !current.value
      ? undefined
      : { ...current.value, text: toValue(current.value.text) }
  },
}
