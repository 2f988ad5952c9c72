/*
 * Checks the way of a type from the server's nodes through the draft to the save body, then the
 * loading of a tool's tree. The helpers nest plain field sets into a chain and read it as the tree
 * of zub 5, so a test states just the fields that matter at each level. The last test runs against
 * a fake server whose answers it swaps along the way.
 */
import { describe, expect, it, vi } from 'vitest'
import { pathIn, readForest, type WireTreeNode } from '@/core/reference/tree'
import { readTypeFields, type WireTypeFields } from '@/core/reference/typeNode'
import { freshApp, noNetwork } from '@/core/session/testing/freshApp'
import { buildDraft, draftOfPath } from './typeDraft'
import { typePayload } from './typePayload'

/** One type below the other, with the IDs 1, 2, ... */
function chain([fields, ...below]: WireTypeFields[], level = 1): WireTreeNode<WireTypeFields> {
  return {
    ...fields,
    ID: level,
    name: `Level ${level}`,
    level,
    children: below.length ? [chain(below, level + 1)] : [],
  }
}

/**
 * IDs equal levels, so the number of levels is the ID of the deepest type: three sets give the
 * path 1, 2, 3.
 */
const pathOf = (...levels: WireTypeFields[]) =>
  pathIn(readForest({ 5: chain(levels) }, readTypeFields), levels.length) ?? []

describe('a type in the editor', () => {
  it('inherits from the deepest ancestor, and sends only what it sets itself', () => {
    const rules = [{ escalationMinutes: 30, escalationType: 'createTime' }]
    const draft = draftOfPath(
      pathOf(
        { isPublic: '1', escalationSettings: rules, dataTypeID: 4, config: { needsResult: 1 } },
        { isPublic: '0', useParentEscalations: false },
        { priority: 'high' },
      ),
    )
    // Level 2 wins with 'no' over the 'yes' of level 1. It also refuses the parent's escalations
    // without having any, so the rules of level 1 end there. It names no data type, so 4 comes
    // through.
    expect(draft.fromParents).toMatchObject({ public: 'no', escalation: [], dataType: { ID: 4 } })
    const nobody = { user: [], groups: [] }
    // toEqual ignores undefined values, which is why finishType need not be listed.
    expect(typePayload(draft)).toEqual({
      typeID: 3,
      parentID: 2,
      name: 'Level 3',
      priority: 'high',
      public: null,
      recipients: nobody,
      observer: nobody,
      dispatcher: nobody,
      notificationConfig: null,
      needsEvaluation: null,
      needsResult: null,
      needsAcception: null,
      recipientEdit: null,
      recipientDiscard: null,
      useParentEscalations: true,
      escalationSettings: [],
      dataTypeID: null,
      description: '',
      isDescriptionSet: false,
    })
  })

  it('keeps its own options and "everybody" through a save', () => {
    const draft = draftOfPath(
      pathOf({ config: { needsResult: '1', finishType: '0' }, defaultRecipients: { all: true } }),
    )
    // A root has no ancestors, hence parent 0. Its config names no needsAcception, which goes as
    // false and not null because the options are its own.
    expect(typePayload(draft)).toMatchObject({
      parentID: 0,
      needsResult: true,
      needsAcception: false,
      finishType: 0,
      recipients: { all: true },
    })
  })

  it('inherits where its own sets came back empty', () => {
    const nobody = { user: [], groups: [] }
    const { overwriteParent } = draftOfPath(
      pathOf({ config: { needsResult: null }, defaultRecipients: nobody, dispatcher: nobody }),
    )
    // ownSettings takes any object as set, so this holds only if reading the tree turns such empty
    // sets into nothing.
    expect(overwriteParent).toEqual({})
  })

  it('starts a new child with nothing of its own', () => {
    const draft = buildDraft(
      pathOf({ dataTypeID: 4 }, { priority: 'max', configOptions: ['showNameOnChilds'] }),
      undefined,
    )
    // The editor shows the inherited priority, yet the body below sends null, as the child does
    // not override it.
    expect(draft.settings.priority).toBe('max')
    expect(typePayload(draft)).toMatchObject({
      typeID: undefined,
      parentID: 2,
      priority: null,
      dataTypeID: null,
    })
  })

  it("takes a tool field's value from the direct parent only, and tells an emptied tree field from an inherited one", () => {
    const fields = [
      { name: 'refund', type: 'number' },
      { name: 'cause', type: 'tree' },
    ]
    // The refund of 20 sits on the grandparent, so it must not arrive; a stored '[]' counts as no
    // value.
    const draft = draftOfPath(
      pathOf({ additionalFields: { refund: '20' } }, {}, { additionalFields: { cause: '[]' } }),
      fields,
    )
    expect(draft.additionalFields).toMatchObject([{ fromParent: undefined }, { overwriteParent: false }])

    // The JSON round trip drops undefined keys, so the checks see what a request would carry.
    const sent = (): unknown => JSON.parse(JSON.stringify(typePayload(draft, 'causes')))
    expect(sent()).toMatchObject({ key: 'causes', additionalFields: { cause: { value: [] } } })
    for (const absent of ['escalationSettings', 'recipientDiscard', 'dataTypeID', 'additionalFields.refund'])
      expect(sent()).not.toHaveProperty(absent)

    // Overriding without a value turns the tree field from [] into null.
    for (const setting of draft.additionalFields) setting.overwriteParent = true
    expect(sent()).toMatchObject({ additionalFields: { cause: { value: null } } })
  })
})

it("tries a tool's tree again after a failed load, and follows the server's hint", async () => {
  const server: Record<string, unknown> = { 'tmToolTypes/get': noNetwork }
  const app = await freshApp(server)
  // Imported after freshApp has run; a static import would load the module before it.
  const { tmToolType } = await import('./tmToolType')
  const tree = tmToolType.forKey('a&b')
  await expect(tree.load()).rejects.toBeDefined()

  server['tmToolTypes/get'] = { success: true, types: { 5: chain([{}, {}]) } }
  await tree.load()
  // IDs are found as text or as number, and the name path leaves out the root.
  expect(tree.getSearchInputValue('2')?.name).toBe('Level 2')
  expect(app.requestsTo('tmToolTypes/get')[0]?.path).toBe('tmToolTypes/get?key=a%26b')

  server['tmToolTypes/get'] = { success: true, types: { 5: chain([{}, {}, {}]) } }
  // The hint carries the cache name from defineToolTree, with the key unescaped, unlike in the
  // request path.
  app.rootBus.emit('cacheUpdated', ['tmToolType_a&b'])
  await vi.waitFor(() => expect(tree.getSearchInputValue(3)?.name).toBe('Level 2 > Level 3'))
})
