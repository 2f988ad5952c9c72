// ESLint's type-aware rules run on plain TypeScript, which cannot read components; vue-tsc ignores this.
declare module '*.vue' {
  import type { DefineComponent } from 'vue'
  const component: DefineComponent
  export default component
}
