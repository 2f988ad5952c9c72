/*
 * Turns the body of a save request into the content of a task. readContent splits the body into
 * its sections and leaves the trickier ones to the helpers, which refuse unknown words and
 * malformed times through badRequest. It looks at nothing but the request and the creater's ID, so
 * access, title length, recipients and files remain the caller's business.
 */
import type { RepeatType, TaskOptions, TaskRepeat, WindowUnit } from '@/tasks/item/taskRecord'
import { DAY } from '../../clock'
import type { Fields } from '../../fields'
import { badRequest } from '../../refusals'
import { dayIdOf } from '../series'
import type { Audience, CompletionWindow, NewTask, TaskContent } from '../task'

const REPEAT_TYPES: RepeatType[] = ['noRepeat', 'daily', 'weekly', 'monthly', 'monthCount', 'annual']
const UNITS: WindowUnit[] = ['hours', 'days', 'weeks', 'months']

/**
 * The way from free text to one of the allowed words. The result has the narrow type, so callers
 * need no cast.
 */
function oneOf<Word extends string>(fields: Fields, name: string, words: readonly Word[]): Word {
  return words.find((word) => word === fields.text(name)) ?? badRequest(`${name} is unknown`)
}

/** Reads "@1700000000"; 0 when the field is missing. */
function instantIn(fields: Fields, name: string): number {
  // A field that is present but malformed is refused instead of read as 0, since 0 stands for "no
  // time given" further on.
  if (!fields.has(name)) return 0
  return Number(/^@(\d+)$/.exec(fields.text(name))?.[1] ?? badRequest(`${name} must be a time`))
}

const audienceIn = (set: Fields): Audience => ({
  user: set.numbers('user'),
  group: set.numbers('group'),
  all: set.flag('all'),
})

function repeatIn(time: Fields): TaskRepeat | undefined {
  const type = time.has('repeatType') ? oneOf(time, 'repeatType', REPEAT_TYPES) : 'noRepeat'
  // "No repeat" and a missing repeatType both become undefined, so later code can simply test
  // whether there is a repeat.
  if (type === 'noRepeat') return undefined
  const end = instantIn(time, 'repeatEndDate')
  // The end is brought to a whole multiple of DAY. A missing end is 0 and stays 0, so that it is
  // not taken for a day.
  return {
    type,
    rate: time.number('rate'),
    end: end && dayIdOf(end) * DAY,
    isAllDay: false,
    dayOfWeek: time.numbers('dayOfWeek'),
  }
}

/**
 * One name leads to three fields: completeEarly is the flag, completeEarlyStep the amount and
 * completeEarlyType the unit. Without the flag the other two are not read.
 */
function windowIn(basic: Fields, name: string): CompletionWindow | undefined {
  if (!basic.flag(name)) return undefined
  return { step: basic.number(`${name}Step`), type: oneOf(basic, `${name}Type`, UNITS) }
}

function optionsIn(state: Fields, type: string, notifies: boolean): TaskOptions {
  return {
    // A draft may not have decided yet.
    finishType:
      state.text('finishType') === 'none' ? 'one' : oneOf(state, 'finishType', ['all', 'one', 'coop']),
    needsAcception: state.flag('needsAcception'),
    needsEvaluation: state.flag('needsEvaluation'),
    needsResult: state.flag('needsResult'),
    recipientEdit: state.flag('recipientEdit'),
    recipientDiscard: state.flag('recipientDiscard'),
    privateResult: state.flag('privateResult'),
    // Only the form of these lets its member choose. All others can be reopened.
    allowReopen: state.text('allowReopen', /^(TASK|WALK|INSPECTION)/.test(type) ? '' : 'CR'),
    notificationType: notifies ? 'RECIPIENTS' : 'NONE',
  }
}

/** Lists and references are stored as JSON text. */
function fieldValuesIn(basic: Fields): Record<string, unknown> {
  const entries = basic.records('additionalFields').map((field) => {
    const { value } = field.raw
    return [field.text('name'), typeof value === 'object' ? JSON.stringify(value) : value] as const
  })
  // When a name occurs twice, the later value wins.
  return Object.fromEntries(entries)
}

/**
 * Gathers settings that are kept in the form in which the request sends them. An isPublic of -1 is
 * noted here because the task's own isPublic is a boolean and could not tell -1 from 0; for other
 * values the key is absent.
 */
function passedIn(body: Fields): TaskContent['passed'] {
  const basic = body.record('basicData')
  const config = basic.record('notificationConfig')
  const role = body.record('notificationOptions').record('role')
  return {
    templateID: basic.number('templateID', 0),
    dataTypeID: body.number('dataTypeID', 0),
    ...(basic.number('isPublic') < 0 && { isPublic: -1 as const }),
    reminder: { CREATER: role.text('CREATER'), RECIPIENTS: role.text('RECIPIENTS') },
    notificationConfig: Object.fromEntries(Object.keys(config.raw).map((flag) => [flag, config.flag(flag)])),
    escalationSettings: body.records('escalationSettings').map((level) => ({
      escalationMinutes: level.number('escalationMinutes'),
      escalationType: oneOf(level, 'escalationType', ['createTime', 'deadline']),
      toCreator: level.flag('toCreator'),
      toRecipients: level.flag('toRecipients'),
      toSubscribers: level.flag('toSubscribers'),
      otherRecipients: audienceIn(level.record('otherRecipients')),
    })),
  }
}

/** What a save request says about its item. */
export function readContent(body: Fields, createrID: number) {
  const [basic, time, edit] = [
    body.record('basicData'),
    body.record('timeOptions'),
    body.record('editOptions'),
  ]
  const kind = edit.text('type')
  const isTemplate = kind.endsWith('_TEMPLATE')
  // A template gets no deadline even if a start was sent, and therefore no repeat below.
  const deadline = isTemplate ? 0 : instantIn(time, 'start')
  const type = kind === 'TASK' || kind === 'TODO' ? (deadline ? 'TASK' : 'TODO') : kind
  const publishDate = instantIn(basic, 'publishDate')
  // createTime appears only when a publish date was sent. A key holding undefined would overwrite
  // the existing time when an edit spreads this content over a task. Empty tags are filtered out,
  // because splitting an empty text yields one empty tag, and an assetID of 0 becomes undefined.
  return {
    createrID,
    zubID: basic.number('zubID'),
    type,
    title: basic.text('head'),
    text: basic.text('text'),
    ...(publishDate > 0 && { createTime: publishDate }),
    deadline,
    repeat: deadline ? repeatIn(time) : undefined,
    priority: basic.text('priority', 'normal'),
    categoryID: basic.number('categoryID', 0),
    catExtra: basic.text('category'),
    locationID: basic.number('locationID', 0),
    locExtra: basic.text('location'),
    isPublic: basic.number('isPublic') === 1,
    isDraft: basic.flag('isDraft'),
    realRecipients: audienceIn(body.record('recipients')),
    observers: audienceIn(body.record('observers')),
    options: optionsIn(body.record('stateOptions'), type, edit.flag('sendCreateNotification')),
    completeEarly: windowIn(basic, 'completeEarly'),
    completeSubsequently: windowIn(basic, 'completeSubsequently'),
    tags: basic.text('tags').split(',').filter(Boolean),
    includeInAnalytics: basic.flag('includeInAnalytics'),
    additionalFields: fieldValuesIn(basic),
    assetID: basic.number('assetID', 0) || undefined,
    passed: passedIn(body),
  } satisfies NewTask
}
