/*
 * Plays touch sequences on the mounted area and checks three things: the offset while the finger
 * is down, the gestures reported once it lifts, and the offset left afterwards. Each case gets a
 * newly built page from `setUp`.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import TouchableArea from './TouchableArea.vue'

type Point = [x: number, y: number]

function setUp(scrollTop = 0) {
  document.body.innerHTML = '<main id="view"></main>'
  const gestures: string[] = []
  mount(TouchableArea, {
    attachTo: '#view',
    props: { onPulldown: () => gestures.push('pull'), onShiftout: () => gestures.push('shift') },
  })
  const [view, area] = document.querySelectorAll<HTMLElement>('#view, .touchable')
  if (!view || !area) throw new Error('Not mounted')
  area.scrollTop = scrollTop
  vi.spyOn(area, 'offsetWidth', 'get').mockReturnValue(300)

  // A plain event with `touches` added is enough, as `Tap` looks for that property. Touches start
  // at 0, 0, so each point in a case is also the distance dragged.
  function touch(type: string, [clientX, clientY]: Point = [0, 0]) {
    area?.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientX, clientY }] }))
  }
  return { view, area, gestures, touch }
}

/**
 * The first move beyond 25 pixels settles the direction: -30, 0 starts a shift, which the later 80
 * downwards cannot undo, while 0, -30 starts nothing, and so 200 sideways moves nothing either.
 */
const cases: {
  name: string
  moves: Point[]
  scrollTop?: number
  end?: string
  during: string
  gestures: string[]
}[] = [
  { name: 'a short pull', moves: [[10, 30]], during: '0 30px', gestures: [] },
  { name: 'a long pull', moves: [[0, 60]], during: '0 40px', gestures: ['pull'] },
  { name: 'a pull on a scrolled list', moves: [[0, 60]], scrollTop: 5, during: '', gestures: [] },
  { name: 'a short shift', moves: [[30, 10]], during: '30px', gestures: [] },
  {
    name: 'a long shift',
    moves: [
      [-30, 0],
      [-160, 80],
    ],
    during: '-160px',
    gestures: ['shift'],
  },
  { name: 'a cancelled shift', moves: [[160, 0]], end: 'touchcancel', during: '160px', gestures: ['shift'] },
  {
    name: 'a drag that began upwards',
    moves: [
      [0, -30],
      [200, 0],
    ],
    during: '',
    gestures: [],
  },
]

it.each(cases)('$name', ({ moves, scrollTop, end = 'touchend', during, gestures: expected }) => {
  const { view, area, gestures, touch } = setUp(scrollTop)
  const offset = () => view.style.translate || area.style.translate || ''

  touch('touchstart')
  for (const point of moves) touch('touchmove', point)
  expect(offset()).toBe(during)

  touch(end)
  // These must not report the gesture a second time.
  for (const emulated of ['mousedown', 'mouseup']) area.dispatchEvent(new MouseEvent(emulated))
  expect(gestures).toEqual(expected)
  // A gesture that counted leaves things where the finger took them; any other is put back.
  expect(offset()).toBe(expected.length ? during : '')
})
