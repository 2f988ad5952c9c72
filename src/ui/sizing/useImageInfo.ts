import { reactive } from 'vue'

const MAX_WIDTH = 500
const MAX_HEIGHT = 400

/** The width at which to show a picture that is too large as it is. */
export function displayWidth(width: number, height: number): number | undefined {
  if (width > 0.8 * height) return width > MAX_WIDTH ? MAX_WIDTH : undefined
  return height > MAX_HEIGHT ? Math.round((width / height) * MAX_HEIGHT) : undefined
}

/** What loading a picture revealed: `<img v-on="listeners" :width="imageInfo.width" />`. */
export function useImageInfo() {
  const imageInfo = reactive<{ loadError: boolean; width?: number }>({ loadError: false })
  const listeners = {
    error() {
      imageInfo.loadError = true
      imageInfo.width = 0
    },
    load({ target }: Event) {
      if (!(target instanceof HTMLImageElement)) return
      imageInfo.loadError = false
      imageInfo.width = displayWidth(target.naturalWidth, target.naturalHeight)
    },
  }
  return { imageInfo, listeners }
}
