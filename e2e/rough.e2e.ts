import { play } from './rough/play'
import { expect, test } from './support/test'

// A round waits out many a delay, and three phones share the machine with the other tests.
test.setTimeout(300_000)

// `npm run rough` plays longer rounds, each with another seed.
for (const seed of [1, 2, 3]) {
  test(`whatever the line does, members are told the truth: seed ${seed}`, async ({ browser }) => {
    const { differences, steps } = await play(browser, seed, { worksEach: 3 })
    expect(differences, steps.join('\n')).toEqual([])
  })
}
