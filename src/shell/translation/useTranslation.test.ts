import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { useTranslation } from './useTranslation'

function translateNews(...answers: (string | null)[][]) {
  const requests = fakeServer(() => ({ translation: answers.shift() }))
  const item = reactive({ ID: 4, zubID: 1, title: 'Aufzug', text: 'Defekt' })
  const texts = () => [item.title, item.text]
  return { requests, item, texts, ...useTranslation({ item, itemType: 'news' }) }
}

test('switches back and forth on one request, and asks again once the texts have changed', async () => {
  const { requests, item, texts, toggle } = translateNews(['Lift', 'Broken'], ['Lift', 'Mended'])
  await Promise.all([toggle(), toggle()])
  await toggle()
  expect(texts()).toEqual(['Aufzug', 'Defekt'])
  await toggle()
  expect([texts(), requests.length]).toEqual([['Lift', 'Broken'], 1])

  item.text = 'Repariert'
  await toggle()
  expect(texts()).toEqual(['Aufzug', 'Repariert'])
  await toggle()
  expect(texts()).toEqual(['Lift', 'Mended'])
})

test('an answer of another length is a failure, and an empty text shifts nothing', async () => {
  const { texts, toggle, isTranslated } = translateNews(['Lift'], ['', 'Broken'])
  await toggle()
  expect([texts(), isTranslated.value]).toEqual([['Aufzug', 'Defekt'], false])
  await toggle()
  expect(texts()).toEqual(['Aufzug', 'Broken'])
  await toggle()
  expect(texts()).toEqual(['Aufzug', 'Defekt'])
})

test('an answer for texts that changed meanwhile is not shown', async () => {
  const { item, texts, toggle } = translateNews(['Lift', 'Broken'])
  const running = toggle()
  item.text = 'Repariert'
  await running
  expect(texts()).toEqual(['Aufzug', 'Repariert'])
})

test.each([
  ['comment', { taskID: 7, dayID: 2 }, { taskID: 7, dayID: 2, parentType: 'taskDbObject', commentID: 9 }],
  ['comment', { subjectID: 5, itemType: 'news' }, { ID: 5, parentType: 'news', commentID: 9 }],
  ['taskDbObject', { ID: 1, taskID: 7, dayID: 2 }, { taskID: 7, dayID: 2, parentType: 'taskDbObject' }],
  ['qvWorkGroup', { ID: 1, workGroupID: 3 }, { ID: 3 }],
])('names a %s of %o', async (itemType, item, reference) => {
  const requests = fakeServer(() => ({ translation: [] }))
  await useTranslation({ item: { ...item, zubID: 1 }, comment: { ID: 9 }, itemType }).toggle()
  expect(requests[0]?.body).toEqual({ item: reference, itemType, zubId: 1, entryText: [], isHelpZub: false })
})
