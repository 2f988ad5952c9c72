/*
 * Turns the form of a type editor into the fields that a tree node stores. `typeFieldsIn` reads
 * the body and leaves recipient sets and additional fields to two helpers. For several settings
 * null stands for "not set here", which differs from an empty or false value.
 */
import type { WireTypeFields } from '@/core/reference/typeNode'
import type { Fields } from '../fields'
import type { Demo } from '../state'
import { dataTypesOf } from './dataTypes'

/**
 * These are stored as 1 or 0 in `config`, and only when the form sends a `finishType`.
 */
const SWITCHES = ['needsAcception', 'needsEvaluation', 'needsResult', 'recipientEdit', 'recipientDiscard']

/** An empty set means that the node inherits. */
function recipientsIn(set: Fields) {
  // Groups may come under either name, and both lists are joined.
  const [user, groups] = [set.numbers('user'), [...set.numbers('group'), ...set.numbers('groups')]]
  // The sum is tested together with `all`: no users, no groups and no `all` give null, while a
  // single user or `all` alone gives a set.
  return user.length + groups.length || set.flag('all') ? { user, groups, all: set.flag('all') } : null
}

function additionalFieldsIn(body: Fields): WireTypeFields['additionalFields'] {
  // Text, numbers and null are kept as they are. Other values become JSON text, so true is stored
  // as 'true' and [1,2] as '[1,2]'.
  const entries = body.records('additionalFields').map((field) => {
    const { value } = field.raw
    const isPlain = typeof value === 'string' || typeof value === 'number' || value === null
    return [field.text('name'), isPlain ? value : JSON.stringify(value)] as const
  })
  // If a name occurs twice, its last value counts.
  return Object.fromEntries(entries)
}

/** What a node stores of a type editor's save. */
export function typeFieldsIn(demo: Demo, body: Fields): WireTypeFields {
  // Without a `dataTypeID` the lookup uses 0, which no seeded type has. ID and name then come out
  // undefined, and as both keys are still present, spreading the result over a node's old fields
  // clears its data type.
  const dataType = dataTypesOf(demo).types.get(body.number('dataTypeID', 0))
  const switches = Object.fromEntries(SWITCHES.map((name) => [name, Number(body.flag(name))]))
  return {
    defaultRecipients: recipientsIn(body.record('recipients')),
    defaultObservers: recipientsIn(body.record('observer')),
    dispatcher: recipientsIn(body.record('dispatcher')),
    priority: body.has('priority') ? body.text('priority') : null,
    isPublic: body.has('public') ? String(Number(body.text('public') === 'yes')) : null,
    config: body.has('finishType') ? { ...switches, finishType: body.number('finishType') } : null,
    notificationConfig: body.raw.notificationConfig ? body.list('notificationConfig').map(String) : null,
    useParentEscalations: body.flag('useParentEscalations'),
    escalationSettings: body.records('escalationSettings').map((level) => ({
      escalationMinutes: level.number('escalationMinutes'),
      escalationType: level.text('escalationType'),
      toCreator: level.flag('toCreator'),
      toRecipients: level.flag('toRecipients'),
      toSubscribers: level.flag('toSubscribers'),
      otherRecipients: recipientsIn(level.record('otherRecipients')),
    })),
    isDescriptionSet: body.flag('isDescriptionSet'),
    description: body.text('description', ''),
    dataTypeID: dataType?.ID,
    dataTypeName: dataType?.name,
    configOptions: body.flag('showNameOnChilds') ? ['showNameOnChilds'] : [],
    additionalFields: additionalFieldsIn(body),
  }
}
