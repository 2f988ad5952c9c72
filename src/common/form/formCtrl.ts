import { inject, provide, type InjectionKey } from 'vue'

/** Lets a form's parts reach its controller: the screen calls `open`, and each part `use`. */
export function formCtrl<Args extends unknown[], Ctrl>(create: (...args: Args) => Ctrl) {
  const key: InjectionKey<Ctrl> = Symbol('form')
  return {
    open: (...args: Args): Ctrl => {
      const ctrl = create(...args)
      provide(key, ctrl)
      return ctrl
    },
    use: (): Ctrl => {
      const ctrl = inject(key)
      if (!ctrl) throw new Error('A part of a form stands outside of it')
      return ctrl
    },
  }
}
