import { assetsOf } from '../assets/seed'
import { ZUB } from '../hotel/ids'
import { PLACE, roomID } from '../reference/locations'
import { defineState, type Demo } from '../state'

/** Which assets a tag leads to is kept by asset management, under the tag's code. */
export interface DemoTag {
  ID: number
  type: string
  code: string
  /** 0 until it is assigned. */
  zubID: number
  locationID: number
  articleIDs: number[]
}

const SEEDED: (Pick<DemoTag, 'code'> & Partial<DemoTag>)[] = [
  { code: 'fresh', zubID: 0 },
  ...[101, 204, 212].map((number) => ({ code: `room${number}`, locationID: roomID(ZUB.city, number) })),
  { code: 'lifts', locationID: PLACE.lifts },
  { code: 'kitchen-door', locationID: PLACE.kitchen },
  { code: 'boiler-panel', locationID: PLACE.boilerRoom },
  { code: 'boiler-guide', articleIDs: [1] },
]

const blank = () => ({ type: 'vessup', locationID: 0, articleIDs: [] })

export const smartTagsOf = defineState((): DemoTag[] =>
  SEEDED.map((tag, index) => ({ ...blank(), ID: 100 + index, zubID: ZUB.city, ...tag })),
)

export function addTag(demo: Demo, fields: Partial<DemoTag>): DemoTag {
  const tags = smartTagsOf(demo)
  const ID = 100 + tags.length
  const tag = { ...blank(), ID, code: `tag${ID}`, zubID: 0, ...fields }
  tags.push(tag)
  return tag
}

export function assetsOn(demo: Demo, code: string) {
  const { assets, tags } = assetsOf(demo)
  return assets.filter(({ ID }) => tags.some((tag) => tag.code === code && tag.assetID === ID))
}

/** A tag is known from its first scan on. NFC sends the code after a scheme character, QR without one. */
export function tagOf(demo: Demo, type: string, scanned: string): DemoTag {
  const code = scanned.replace('\u0004', '')
  return (
    smartTagsOf(demo).find((tag) => tag.type === type && tag.code === code) ??
    addTag(demo, { type, code, zubID: assetsOn(demo, code)[0]?.zubID ?? 0 })
  )
}
