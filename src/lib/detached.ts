import { effectScope } from 'vue'

/**
 * Runs `setUp` outside the calling component's scope. For a service that starts on first use: its watchers and
 * subscriptions must not end with the screen that happened to ask first.
 */
export function detached<T>(setUp: () => T): T {
  return effectScope(true).run(setUp) as T
}

/** Makes a value on first use, detached from the caller's scope, and keeps it for the app's life. */
export function lazy<T>(create: () => T): () => T {
  let held: { value: T } | undefined
  return function get(): T {
    held ??= { value: detached(create) }
    return held.value
  }
}
