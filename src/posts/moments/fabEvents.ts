import '@/lib/rootBus'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** True on every tap of the create button, false once it is gone again. */
    fabButton: [inUse: boolean]
  }
}
