import { defineAsyncComponent, h, shallowRef, type Component } from 'vue'

export type Loader<Part extends Component> = () => Promise<{ default: Part }>

/**
 * A component whose code loads on first use. Until it is there, `Stand` shows; once loading has failed, it is given
 * the way to try again.
 */
export function lazyComponent<Part extends Component>(
  loader: Loader<Part>,
  Stand: Component<{ onRetry?: () => void }>,
) {
  const onRetry = shallowRef<() => void>()
  return defineAsyncComponent<Part>({
    loader,
    loadingComponent: () => h(Stand, { onRetry: onRetry.value }),
    onError(error, retry, _fail, attempts) {
      console.warn('A part of the app could not be loaded', error)
      onRetry.value = () => {
        // A new release renames the files, and some browsers remember a failure for the page's life.
        if (attempts > 1 && navigator.onLine) {
          location.reload()
          return
        }
        onRetry.value = undefined
        retry()
      }
    },
  })
}
