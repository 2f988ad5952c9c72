import type { Server } from 'node:http'
import type { Browser } from '@playwright/test'
import express from 'express'
import { memberOf } from '../../demo-server/hotel/hotel'
import { USER } from '../../demo-server/hotel/ids'
import { startDemoServer } from '../../demo-server/server'
import { demoBuilds } from '../../tools/demoClient'
import { Line, roughenSignals } from './line'
import { Member, type Login } from './member'
import { Random } from './random'
import { differences, entriesOf } from './truth'
import { works } from './works'

export interface Round {
  seed: number
  works: number
  disturbed: number
  steps: string[]
  differences: string[]
}

const LOGINS: Login[] = ['manager', 'dispatcher', 'supervisor']
const CLOCK_ERRORS = [0, 0, 0, 3, -4]
/** Of what is told of a failure and of the screen: enough to name every element that was found, and a dialog above the rest. */
const LONGEST_FAILURE = 3000

/** What has to show at the end what a fresh start shows. */
const SHOWN = ['/home', '/repair', '/tasks', '/news', '/chat', '/notifications']

/** Some members of one hotel work on a bad line. Then the line is good again, and what they were told is compared with the truth. */
export async function play(
  browser: Browser,
  seed: number,
  { worksEach = 8, tell }: { worksEach?: number; tell?: (step: string) => void } = {},
): Promise<Round> {
  const found: string[] = []
  const steps: string[] = []
  let http!: Server
  const server = await startDemoServer({
    members: 50,
    items: 0,
    password: 'demo',
    client(own) {
      http = own
      return express.static(demoBuilds.production)
    },
    onProblem: (problem) => found.push(problem),
  })
  // With the same rights, each can do all that the table holds.
  for (const login of LOGINS) memberOf(server.demo, USER[login]).role = 'manager'
  let isRough = false
  roughenSignals(server.demo, String(seed), () => isRough)
  const draw = new Random(seed, 'members')
  const before = entriesOf(server.demo)
  let done = 0

  const members = await Promise.all(
    LOGINS.map(async (login, index) => {
      const log = (event: string) => {
        steps.push(`${login} ${event}`)
        tell?.(`${login} ${event}`)
      }
      const line = new Line(http, `${seed} ${login}`, log)
      await line.open()
      const member = new Member(login, 'ABC'.charAt(index), line, found, log, server.demo)
      return member
    }),
  )

  async function attempt(member: Member, name: string, perform: () => Promise<unknown>): Promise<void> {
    try {
      await perform()
    } catch (failure) {
      const screen = await member.page
        .locator('body')
        .innerText({ timeout: 1000 })
        .catch(() => '')
      found.push(
        `${member.login} gave up at ${name}: ${String(failure).slice(0, LONGEST_FAILURE)}\n  at ${member.page.url()}: ${screen.replace(/\s+/g, ' ').slice(0, LONGEST_FAILURE)}`,
      )
    }
  }

  /** What still waits to be sent goes now, and not while others compare what they see. */
  async function sendTheRest(member: Member): Promise<void> {
    await attempt(member, 'what still waits', async () => {
      await member.setNetwork(true)
      await member.rest()
    })
  }

  async function tidyUp(member: Member): Promise<void> {
    await attempt(member, 'what was left to be sent', () => member.seeThrough())
    for (const perform of member.toDo) await attempt(member, 'the end', perform)
  }

  /** Stays on a screen while the others are still at work. */
  async function watch(member: Member, address: string): Promise<void> {
    await attempt(member, address, () => member.open(address))
  }

  async function compareScreen(member: Member): Promise<void> {
    await attempt(member, 'the last screen', async () => {
      const stale = await member.staleLines()
      if (stale.length)
        found.push(`${member.login} sees an old ${member.page.url()}: ${stale.slice(0, 8).join(', ')}`)
    })
  }

  async function work(member: Member): Promise<void> {
    for (let step = 1; step <= worksEach; step++) {
      const random = new Random(seed, member.login, step)
      const { name, do: perform } = random.weighted(works)
      member.line.step = `${step}`
      member.log(`${step}: ${name}`)
      await attempt(member, `step ${step}, ${name}`, () => perform({ member, demo: server.demo, random }))
      done++
    }
  }

  try {
    for (const member of members) {
      const clockError = draw.pick(CLOCK_ERRORS)
      if (clockError) member.log(`has a clock that is ${clockError} minutes off`)
      await member.start(browser, clockError)
    }
    isRough = true
    for (const { line } of members) line.isRough = true
    await Promise.all(
      members.map((member) =>
        work(member).then(() => watch(member, new Random(seed, member.login).pick(SHOWN))),
      ),
    )

    isRough = false
    for (const { line } of members) line.isRough = false
    await Promise.all(members.map(sendTheRest))
    await Promise.all(members.map(compareScreen))
    await Promise.all(members.map(tidyUp))
    // Who was told that a photo is missing, or still there, knows of it.
    for (const { notes, toRepeat, toRemove } of members)
      for (const { mark, versions } of notes) {
        const left = toRemove.match(new RegExp(`\\b${mark}-\\d+\\.svg`, 'g')) ?? []
        for (const version of versions)
          version.files = [...new Set([...version.files, ...left])].filter((name) => !toRepeat.includes(name))
      }
    found.push(
      ...differences(
        before,
        entriesOf(server.demo),
        members.flatMap(({ notes }) => notes),
      ),
      ...members
        .flatMap(({ claims }) => claims)
        .filter(({ isTrue }) => !isTrue())
        .map(({ told }) => `was told, and is not so: ${told}`),
    )
  } finally {
    await Promise.all(members.map((member) => member.end().catch(() => undefined)))
    for (const { line } of members) line.close()
    await server.close()
  }
  return {
    seed,
    works: done,
    disturbed: members.reduce((sum, { line }) => sum + line.disturbed, 0),
    steps,
    differences: found,
  }
}
