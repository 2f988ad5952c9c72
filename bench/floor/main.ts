// The least that any app on this stack costs: Vue, a router, one empty screen, and another whose code loads with it.
import { createApp, h } from 'vue'
import { createRouter, createWebHistory, RouterView } from 'vue-router'

const router = createRouter({
  history: createWebHistory(location.pathname + location.search + '#!'),
  routes: [
    { path: '/', component: { render: () => h('h1', 'Floor') } },
    { path: '/empty', component: () => import('./empty') },
  ],
})

createApp(RouterView).use(router).mount('#app')
