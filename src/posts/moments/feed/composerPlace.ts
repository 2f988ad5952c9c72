/** "above": the member has scrolled past it. */
export type ComposerPlace = 'missing' | 'inView' | 'above'
