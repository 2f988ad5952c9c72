/*
 * Checks which Unix second a reminder setting yields, and when the field warns of a moment that
 * has passed.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import ReminderField from './ReminderField.vue'
import { reminderOf, remindTimeOf } from './reminder'

/**
 * In Central European time the clocks go forward on 29 March, so two days from here last only 47
 * hours. The 400 ms make the result round up to 09:30:01.
 */
const beforeSummerTime = new Date('2026-03-28T09:30:00.400+01:00')

it('keeps the clock time across the change to summer time', () => {
  const remindTime = remindTimeOf({ kind: 'time', days: 2, moment: null }, beforeSummerTime)
  expect(remindTime).toBe(Date.parse('2026-03-30T09:30:01+02:00') / 1000)
})

it('presets tomorrow without setting a reminder, and leaves a set one as it is', () => {
  expect(remindTimeOf(reminderOf(0), beforeSummerTime)).toBeUndefined()
  expect(remindTimeOf(reminderOf(1_800_000_000), beforeSummerTime)).toBe(1_800_000_000)
})

it('says so when a new reminder lies in the past, but not of one that has come', async () => {
  const now = Math.floor(Date.now() / 1000)
  // The first moment is an hour gone but was there at mounting, so it draws no warning.
  const field = mount(ReminderField, { props: { kind: 'datetime', days: 1, moment: now - 3600 } })
  const saysSo = () => field.text().includes('Please choose a time in the future.')
  expect(saysSo()).toBe(false)

  await field.setProps({ moment: now + 3600 })
  expect(saysSo()).toBe(false)
  await field.setProps({ moment: now - 60 })
  expect(saysSo()).toBe(true)
})
