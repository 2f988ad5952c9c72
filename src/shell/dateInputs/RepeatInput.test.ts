/*
 * Checks the rules for steps, units and sentences as plain functions, then mounts the input to see
 * how a choice changes what it emits and shows.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import RepeatInput from './RepeatInput.vue'
import { sentenceOf, stepsOf, unitsOf } from './repeatRules'

it.each([
  ['monthly', {}, [0, 30]],
  ['daily', { name: 'restrict', maxSteps: 90 }, [1, 90]],
  ['annual', { maxSteps: 90 }, [0, 10]],
])('offers %s steps with %j', (type, options, range) => {
  const steps = stepsOf(type, options)
  expect([steps[0], steps.at(-1)]).toEqual(range)
})

it('orders the units', () => {
  const unit = (value: string) => ({ value, text: () => value })
  const units = unitsOf({ prependRepeatTypes: [unit('A'), unit('B')], addRepeatTypes: [unit('C')] })
  expect(units.map(({ value }) => value)).toEqual(['B', 'A', 'daily', 'monthly', 'annual', 'C'])
})

// The second text lacks the unit's placeholder, so the default sentence takes its place.
it.each([
  ['Every %dayOrMonth number %step, clean', ['Every', '%dayOrMonth', 'number', '%step', ', clean']],
  ['Clean every %step', ['Repeat every', '%step', '%dayOrMonth']],
])('lays out "%s"', (customText, pieces) => {
  expect(sentenceOf(2, { customText })).toEqual(pieces)
})

// 14 is a valid number of days but not of years, so the one choice has to emit both values.
it('cuts the step to ten when years are chosen', async () => {
  const input = mount(RepeatInput, { props: { repeatStep: 14, repeatType: 'daily' } })
  await input.get('.unit select').setValue('annual')
  expect(input.emitted()).toMatchObject({ 'update:repeatType': [['annual']], 'update:repeatStep': [[10]] })
})

it('shows a fixed unit as a word that agrees with the step', () => {
  const input = mount(RepeatInput, {
    props: { repeatStep: 1, repeatType: 'monthly', options: { fixedRepeatType: 'monthly' } },
  })
  // The one select left is for the step; with 1 the word must be singular.
  expect(input.findAll('select')).toHaveLength(1)
  expect(input.text()).toMatch(/Month$/)
})
