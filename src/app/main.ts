import '@/ui/theme/base.css'
import { createApp } from 'vue'
import { router } from '@/core/navigation/router'
import App from './App.vue'
import { bootstrap } from './bootstrap'

bootstrap()

createApp(App).use(router).mount('#app')
