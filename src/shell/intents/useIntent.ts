import { onScopeDispose } from 'vue'
import { quivoraIntent, type IntentRecord } from './quivoraIntent'

/**
 * The intent that a screen was opened for, by the `intentID` or `draftIntentID` of its address. Leaving the screen
 * before `resolve` cancels it.
 */
export function useIntent(id: unknown): IntentRecord | undefined {
  const intent = typeof id === 'string' ? quivoraIntent.get(id) : undefined
  onScopeDispose(() => intent?.reject('cancel'))
  return intent
}
