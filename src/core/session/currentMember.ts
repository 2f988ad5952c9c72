import { ajax } from '@/core/http/ajax'
import { languageChoice } from '@/core/language/languageChoice'
import type { UserRecord } from '@/core/members/records'
import { zubs } from '@/core/zubs/zubs'
import { rootBus } from '@/lib/rootBus'
import { userCore } from './userCore'

/** Makes the record the logged-in member and chooses the language anew. What is sent from now on is for their home. */
export function setMember(member: UserRecord): void {
  userCore.update(member)
  ajax.setCurrentZub(userCore.get().homezubID)
  userCore.setLoggedIn()
  languageChoice.resetLanguage()
  languageChoice.initLanguage(userCore.get())
}

/** Takes a newly loaded record of any member into every zub that lists them. */
export function updateUser(record: UserRecord): void {
  if (record.ID === userCore.get().ID && userCore.isLoggedIn()) setMember(record)

  for (const { users } of zubs.getArray()) {
    const entry = users[record.ID]
    if (!entry) continue
    const { isActivated, managedBy, states, isExternal } = entry
    const merged = { ...entry, ...record, isActivated, managedBy, states, isExternal }
    if (record.name) delete merged.isDummy
    users[record.ID] = merged
  }
  rootBus.emit('newUserLoaded', record.ID)
}
