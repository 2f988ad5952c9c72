/** A length in CSS pixels as whole pixels of this screen, for pictures that the server scales. */
export const toDevicePixels = (size: number): number => Math.round(size * (window.devicePixelRatio || 1))
