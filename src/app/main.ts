/*
 * Starts the app: `bootstrap` is called before the root component is created, and the router is
 * installed before mounting. Imports are evaluated in order, so `./beforeRouter` runs ahead of the
 * router's module.
 */
import './beforeRouter'
import '@/ui/theme/base.css'
import { createApp } from 'vue'
import { uncaughtErrorHandler } from '@/core/errors/uncaughtErrors'
import { router } from '@/core/navigation/router'
import App from './App.vue'
import { bootstrap } from './bootstrap'

bootstrap()

const app = createApp(App)
app.config.errorHandler = (error, _component, cause) => uncaughtErrorHandler(error, cause)
app.use(router).mount('#app')
