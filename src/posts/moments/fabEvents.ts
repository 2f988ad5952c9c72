import '@/lib/rootBus'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** False while a comment field has the focus: the create button would cover it. */
    fabButtonPresent: [present: boolean]
    /** True on every tap of the create button, false once it is gone again. */
    fabButton: [inUse: boolean]
  }
}
