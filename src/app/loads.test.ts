/*
 * Feeds addresses of API calls into the places where content from others can become an address
 * that loads by itself, and checks that none comes out as a call. Each entry of `ways` runs one
 * sanitizer, component or helper and returns the address that results, or nothing if it was
 * dropped. The test goes through them with one upload address, which has to survive, and with
 * those in `calls`, which must not.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import AnnouncementCard from '@/common/announcements/AnnouncementCard.vue'
import { previewAddress } from '@/common/attachments/attachmentRecord'
import { toSlide } from '@/common/attachments/viewer/slide'
import { cellOf } from '@/common/richText/blocks/datatable'
import { embedOf } from '@/common/richText/blocks/embedPolicy'
import { mayLoad } from '@/core/files/fileAddress'
import AvatarPicture from '@/shell/members/AvatarPicture.vue'
import { parseInert } from '@/ui/markup/inert'
import { setLoadRule } from '@/ui/markup/loadRule'
import { sanitizeHtml } from '@/ui/markup/sanitize'

// The markup code gets its rule for addresses through this setter, so it is set while the module
// loads, before a way runs.
setLoadRule(mayLoad)

/**
 * Takes the first element that carries the attribute. Where the sanitizer has removed it the
 * result is undefined, which the test counts as nothing loaded.
 */
const attributeIn = (html: string, name: string) =>
  parseInert(html).querySelector(`[${name}]`)?.getAttribute(name)
const record = { ID: 1, title: 'Offer' }
const embedRules = { hasIframePermissionFeature: 1, iframeEmbedPermission: 'always-allow' }

/** Each way in which what others write makes a phone load something by itself: the address that it then loads. */
const ways: Record<string, (address: string) => string | null | undefined> = {
  'a picture in a text': (address) => attributeIn(sanitizeHtml(`<img src="${address}">`), 'src'),
  'the poster of a video': (address) => attributeIn(sanitizeHtml(`<video poster="${address}">`), 'poster'),
  'a style': (address) => attributeIn(sanitizeHtml(`<p style="background: url('${address}')">`), 'style'),
  'the preview of a link': (address) =>
    previewAddress({ ...record, role: 'attachement', meta: { image: address } }, 100),
  'a picture in the viewer': (address) => toSlide({ fileName: address }, false).src,
  'a value in a table of items'(address) {
    // A cell without a picture has no `image`, and the empty string then stands for nothing
    // loaded.
    const cell = cellOf(`<img src="${address}">`)
    return 'image' in cell ? cell.image : ''
  },
  'the picture of somebody outside': (address) =>
    attributeIn(mount(AvatarPicture, { props: { imageUrl: address } }).html(), 'src'),
  'the picture of an announcement': (address) =>
    attributeIn(mount(AnnouncementCard, { props: { headline: 'Party', picture: address } }).html(), 'src'),
  'an embedded page': (address) => embedOf(`/placeholder.php?src=${address}`, embedRules, [])?.address,
}

const calls = [
  '/article/delete/1',
  'https:article/delete/1',
  'https://api.hotel.test:8443/article/delete/1',
  'http://api.hotel.test/article/delete/1',
  '/uploads/../article/delete/1',
  'https:uploads/..%2farticle/delete/1',
]

it.each(Object.entries(ways))('%s loads files of the service, and calls nothing', (_way, load) => {
  // Outside of the service's web domain.
  vi.stubEnv('VITE_API_BASE', 'https://api.hotel.test/')
  // Without this check, a way that drops each address would pass the loop below.
  expect(load('/uploads/f/1/a.png')).toContain('uploads/f/1/a.png')
  // Only the part before the first `?` counts: `/article/delete/1` fails, while a page that merely
  // carries it as a parameter passes. The second argument names the address in the failure
  // message.
  for (const address of calls) expect(load(address) ?? '', address).not.toMatch(/^[^?]*delete/)
  vi.unstubAllEnvs()
})
