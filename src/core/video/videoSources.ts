import { apiBase } from '@/core/http/apiBase'

export interface VideoSources {
  poster: string
  sources: { src: string; type: string }[]
}

/** A video is known by its preview picture: the films lie beside that, under the same name. */
export function videoSources(previewAddress: string): VideoSources {
  const poster = /^https?:\/\//i.test(previewAddress)
    ? previewAddress
    : apiBase.get() + previewAddress.replace(/^\/+/, '')
  const withEnding = (ending: string) => poster.replace(/\.jpe?g/, ending)
  return {
    poster,
    sources: [
      { src: withEnding('.mp4'), type: 'video/mp4' },
      { src: withEnding('.ogv'), type: 'video/ogg' },
    ],
  }
}
