/*
 * Checks that three picture components drop an image that failed to load and show it again when
 * the browser reports a connection.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import AvatarPicture from '@/shell/members/AvatarPicture.vue'
import FileThumbnail from './FileThumbnail.vue'
import MediaTile from './tiles/MediaTile.vue'

const src = '/leak.jpg'

test.each([
  ['a portrait', () => mount(AvatarPicture, { props: { imageUrl: src } })],
  ['a photo of a post', () => mount(MediaTile, { props: { src, title: 'Leak', isVideo: false } })],
  ['a file in a list', () => mount(FileThumbnail, { props: { src } })],
])('%s that could not be loaded comes once the connection is back', async (_, open) => {
  const picture = open()
  await picture.get('img').trigger('error')
  expect(picture.find('img').exists()).toBe(false)
  window.dispatchEvent(new Event('online'))
  // Vue renders asynchronously, and an event dispatched by hand on window gives no promise to wait
  // for.
  await nextTick()
  expect(picture.find('img').exists()).toBe(true)
})
