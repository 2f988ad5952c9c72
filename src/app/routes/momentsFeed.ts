import { defineAsyncComponent } from 'vue'

/** The moments in a tab of the home screen and of a member's page. */
export const momentsFeed = defineAsyncComponent(() => import('@/posts/moments/feed/MomentsFeed.vue'))
