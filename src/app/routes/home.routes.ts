import { screen } from './screen'

export default [screen('/home', () => import('@/home/stream/HomeScreen.vue'), { keepOnQuery: true })]
