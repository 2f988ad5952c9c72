import { defineAsyncComponent, type Component } from 'vue'

const files = import.meta.glob<Component>('/src/**/*.gallery.vue', { import: 'default' })

/** `src/ui/fields/FormFields.gallery.vue` is the page "Form Fields" of the layer "ui", at `/gallery/FormFields`. */
export const pages = Object.entries(files).map(([file, load]) => {
  const [, layer = '', name = ''] = /^\/src\/([^/]+).*\/([^/]+)\.gallery\.vue$/.exec(file) ?? []
  return {
    layer,
    name,
    title: name.replace(/(?<=[a-z])(?=[A-Z])/g, ' '),
    component: defineAsyncComponent(load),
  }
})
