/*
 * Adds the gallery's route in development and in the mode `gallery`; otherwise the list is empty.
 */
import { visitorScreen } from './screen'

const hasGallery = import.meta.env.DEV || import.meta.env.MODE === 'gallery'

export default hasGallery
  ? [
      visitorScreen('/gallery/:page?', () => import('../gallery/GalleryScreen.vue'), {
        withoutLogin: true,
        keepOnQuery: true,
      }),
    ]
  : []
