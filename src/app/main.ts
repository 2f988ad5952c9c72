import { createApp } from 'vue'
import { router } from '@/core/navigation/router'
import App from './App.vue'
import { routes } from './routes'

for (const route of routes) router.addRoute(route)

createApp(App).use(router).mount('#app')
