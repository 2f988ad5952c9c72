/*
 * Guards access to localStorage: reading, removing and listing run through one wrapper that turns
 * an exception into a fallback and, for the error names of a corrupted store, alerts the user once
 * per run. Writing bypasses the wrapper, so that the caller notices a refused write and can make
 * room.
 */
import { t } from '@/i18n/lang'

const CORRUPTION_ERRORS = ['NS_ERROR_FILE_CORRUPTED', 'NS_ERROR_FILE_ACCESS_DENIED', 'NS_ERROR_FAILURE']

let hasWarned = false

function warnOfCorruption(error: unknown): void {
  if (hasWarned || !(error instanceof Error) || !CORRUPTION_ERRORS.includes(error.name)) return
  hasWarned = true
  alert(
    t(
      "Sorry, it looks like your browser storage has been corrupted. Please clear your storage by going to Tools -> Clear Recent History -> Cookies and set time range to 'Everything'. This will remove the corrupted browser storage across all sites.",
      'mobileApp',
    ),
  )
}

/** The web view's key-value storage. Only `setItem` throws: a storage that cannot be read counts as empty. */
export const webStorage = {
  getItem: (key: string): string | null => attempt(() => localStorage.getItem(key), null),
  setItem: (key: string, text: string): void => localStorage.setItem(key, text),
  removeItem: (key: string): void => attempt(() => localStorage.removeItem(key), undefined),
  // A snapshot, so callers may remove entries while they loop over it.
  keys: (): string[] => attempt(() => Object.keys(localStorage), []),
}

function attempt<T>(access: () => T, fallback: T): T {
  try {
    return access()
  } catch (error) {
    warnOfCorruption(error)
    return fallback
  }
}
