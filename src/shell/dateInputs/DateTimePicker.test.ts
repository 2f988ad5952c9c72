/*
 * Mounts the picker under a fixed clock and checks the Unix seconds it emits along with what its
 * button and input show. `mountPicker` stands in for the parent form: it collects what is emitted,
 * and its `type` hands the latest value back as `modelValue`, so that the next text builds on it.
 * What a blur or a picked day emits is collected but not handed back. Typed texts are also put to
 * `readTime` directly, and the phone's picker is replaced by prepared answers.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { datePicker } from '@/platform/datePicker'
import { readTime } from './dateValue'
import DateTimePicker from './DateTimePicker.vue'
import type { DateTimePickerProps } from './useDateTimePicker'

/**
 * A time without an offset is read in the local time zone, one ending in Z in UTC.
 */
const stamp = (time: string) => new Date(time).getTime() / 1000

function mountPicker(props: DateTimePickerProps) {
  const written: (number | null)[] = []
  const picker = mount(DateTimePicker, {
    props: { ...props, 'onUpdate:modelValue': (value: number | null) => written.push(value) },
  })
  async function type(text: string) {
    const input = picker.get('input')
    // `setValue` would end the typing too.
    input.element.value = text
    await input.trigger('input')
    // Before the first emission there is nothing to hand back, and `at(-1)` would overwrite the
    // value with undefined.
    if (written.length > 0) await picker.setProps({ modelValue: written.at(-1) })
  }
  return { picker, written, type }
}

// Without fake timers this sets only the date, so promises and timers run as usual.
beforeEach(() => vi.setSystemTime(new Date('2024-01-31T10:20:30')))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

describe('the value', () => {
  it.each([0, '0', null, 'soon'])('%j is an empty field', (modelValue) => {
    const { picker, written } = mountPicker({ modelValue, placeholder: 'Any day' })
    expect([picker.get('button').text(), picker.get('input').element.value, written]).toEqual([
      'Any day',
      '',
      [],
    ])
  })

  // A `Date` is never equal to a number of seconds, so the picker emits the stamp as soon as it is
  // mounted.
  it('becomes a stamp, a bare time of day on today', () => {
    expect(mountPicker({ modelValue: new Date(1970, 0, 1, 14, 30) }).written).toEqual([
      stamp('2024-01-31T14:30'),
    ])
  })

  it.each(['Europe/Berlin', 'America/New_York'])('as a calendar day is the same day in %s', (zone) => {
    vi.stubEnv('TZ', zone)
    // 23:00 UTC is already 6 March in Berlin but still 5 March in New York. Reading the UTC day
    // gives the 5th in both, and the stamp is brought back to 00:00 UTC.
    const { picker, written } = mountPicker({
      modelValue: stamp('2024-03-05T23:00Z'),
      type: 'date',
      inunixtime: true,
    })
    expect([picker.get('button').text(), written]).toEqual(['05.03.2024', [stamp('2024-03-05T00:00Z')]])
  })

  it('waits for its time zone', async () => {
    const { picker, written } = mountPicker({ modelValue: '1612181700', timezone: null })
    expect([picker.get('button').text(), written]).toEqual(['', []])
    // Once the zone is known the string is read, and as it is not strictly equal to its number,
    // the number is emitted.
    await picker.setProps({ timezone: 'Europe/Berlin' })
    expect([picker.get('button').text(), written]).toEqual(['01.02.2021', [1612181700]])
  })
})

describe('a typed time', () => {
  // Hours take as few digits as they can: "930" splits into 9 and 30, while "1730" needs two
  // because 73 cannot be minutes. 12 am counts as hour 0, and 25 gives 1500 minutes, which runs
  // into the next day.
  it.each([
    ['9', 9, 0],
    ['1730', 17, 30],
    ['930', 9, 30],
    ['7::05', 7, 5],
    ['14.30', 14, 30],
    ['14,30', 14, 30],
    ['14h30', 14, 30],
    ['14 h', 14, 0],
    ['14 30', 14, 30],
    ['๑๔:๓๐', 14, 30],
    ['3 pm', 15, 0],
    ['2:30 p.m.', 14, 30],
    ['12am', 0, 0],
    ['7:05 PM', 19, 5],
    ['25', 25, 0],
  ])('"%s" is %i:%i', (text, hours, minutes) => {
    expect(readTime(text, 'h:mm a')).toBe(hours * 60 + minutes)
  })

  // "93" matches as an hour but exceeds 47, and "15 pm" exceeds 12. The others do not match, and
  // the member's format would not write them back unchanged.
  it.each(['noon', '9:75', '93', '15 pm', '14:3', '2pm30'])('"%s" is none', (text) => {
    expect(readTime(text, 'HH:mm')).toBeNull()
  })

  it('is not disturbed, and leaves nothing behind from half-typed texts', async () => {
    const { picker, written, type } = mountPicker({ modelValue: stamp('2024-03-05T12:15') })
    for (const text of ['', '9', '93', '930']) await type(text)
    expect([picker.get('input').element.value, written.at(-1)]).toEqual(['930', stamp('2024-03-05T09:30')])
    // Hour 93 would land days later, so no emitted stamp may reach the next day. A null counts as
    // 0 here.
    expect(Math.max(...written.map(Number))).toBeLessThan(stamp('2024-03-06T00:00'))

    await picker.get('input').trigger('blur')
    expect(picker.get('input').element.value).toBe('09:30')
    await type('25')
    await picker.get('input').trigger('blur')
    expect(written.at(-1)).toBe(stamp('2024-03-06T01:00'))
  })

  // The first text equals the value and is emitted all the same; leaving the field does not emit
  // it again.
  it('counts as set, also if it is the one that was there, and only once', async () => {
    const { picker, written, type } = mountPicker({ modelValue: stamp('2024-03-05T12:15') })
    for (const text of ['12:15', '12:45']) {
      await type(text)
      await picker.get('input').trigger('blur')
    }
    expect(written).toEqual([stamp('2024-03-05T12:15'), stamp('2024-03-05T12:45')])
  })

  it('that cannot be read leaves the former one, and the field says so once it is left', async () => {
    const { picker, written, type } = mountPicker({ modelValue: stamp('2024-03-05T12:15') })
    // "1" is a time by itself, so the unreadable text after it has to bring back 12:15, not leave
    // 01:00.
    for (const text of ['1', 'noon']) await type(text)
    expect([written.at(-1), picker.find('[role=alert]').exists()]).toEqual([stamp('2024-03-05T12:15'), false])

    await picker.get('input').trigger('blur')
    // A new value from outside must not replace the faulty text, yet the next readable time falls
    // on the new day.
    await picker.setProps({ modelValue: stamp('2024-03-07T12:15') })
    expect(picker.get('[role=alert]').text()).toBe('Please enter a time, such as 14:30')
    expect(picker.get('input').element.value).toBe('noon')
    await type('13')
    expect(written.at(-1)).toBe(stamp('2024-03-07T13:00'))
  })

  it('on its own falls on today, and clears the value when it is emptied', async () => {
    const { written, type } = mountPicker({ modelValue: null, type: 'time' })
    for (const text of ['8', '']) await type(text)
    expect(written).toEqual([stamp('2024-01-31T08:00'), null])
  })

  it('stays as it was where the value may not be cleared', async () => {
    const { picker, written, type } = mountPicker({
      modelValue: stamp('2024-01-31T08:00'),
      type: 'time',
      hideClear: true,
    })
    await type('')
    await picker.get('input').trigger('blur')
    expect([picker.get('input').element.value, written]).toEqual(['08:00', []])
  })

  // The value is null by then, so the picker has to remember the day; otherwise 02:30 would fall
  // on today.
  it('stays on its day after the field was emptied', async () => {
    const { picker, written, type } = mountPicker({ modelValue: stamp('2001-01-01T07:00'), type: 'time' })
    await type('')
    await picker.get('input').trigger('blur')
    await type('0230')
    expect(written).toEqual([null, stamp('2001-01-01T02:30')])
  })
})

it("takes the day from the phone's picker, also on a 31st, and nothing when that is cancelled", async () => {
  vi.spyOn(datePicker, 'isAvailable', 'get').mockReturnValue(true)
  // The answers are used up in order: the time button gets the cancelled one, the date button the
  // day. Year, month and day must be set together, as 31 January moved to February by its month
  // alone would end up in March.
  vi.spyOn(datePicker, 'pick').mockResolvedValueOnce(null).mockResolvedValueOnce(new Date('2024-02-28T00:00'))
  const { picker, written } = mountPicker({ modelValue: stamp('2024-01-31T16:45') })

  await picker.get('.time button').trigger('click')
  await picker.get('.date button').trigger('click')
  await flushPromises()
  expect(written).toEqual([stamp('2024-02-28T16:45')])
})

// Only a proposed time that has passed today is replaced, and never by one beyond 23:59. Typing
// "8" marks the time as chosen, so 08:00 stays although it is 10:20.
it.each([
  ['that is to lie ahead is soon, as nine has passed', true, '10:20', [], '2024-01-31', '11:00'],
  ['that is to lie ahead stays on that day', true, '23:20', [], '2024-01-31', '23:59'],
  ['stays as it was chosen', true, '10:20', ['8'], '2024-01-31', '08:00'],
  ['stays where it lies ahead', true, '10:20', [], '2024-02-02', '09:00'],
  ['may have passed', false, '10:20', [], '2024-01-31', '09:00'],
])('the time on another day %s', async (_, liesAhead, now, typed, day, expected) => {
  vi.setSystemTime(new Date(`2024-01-31T${now}`))
  vi.spyOn(datePicker, 'isAvailable', 'get').mockReturnValue(false)
  const { picker, written, type } = mountPicker({ modelValue: stamp('2024-02-01T09:00'), liesAhead })
  for (const text of typed) await type(text)
  // Availability is looked up at each click, so switching it on now sends the date button to the
  // phone's picker instead of the calendar dialog.
  vi.spyOn(datePicker, 'isAvailable', 'get').mockReturnValue(true)
  vi.spyOn(datePicker, 'pick').mockResolvedValueOnce(new Date(`${day}T00:00`))
  await picker.get('.date button').trigger('click')
  await flushPromises()
  expect(written.at(-1)).toBe(stamp(`${day}T${expected}`))
})
