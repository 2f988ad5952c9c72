import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import type { GroupRecord } from '@/core/zubs/records'
import type { Connection } from './connections'

/** What the form edits. Days are the Unix seconds of their start on this device. */
export interface Profile {
  /** None for a member who is being created. */
  userID?: number
  givenName: string
  surName: string
  addTitle: boolean
  titlePrefix: string
  titleSuffix: string
  hideTitles: boolean
  gender: string
  chosenGender: string
  position: string
  department: string
  telefon: string
  personnelNumber: string
  email: string
  emailConfirm: string
  hideEmail: boolean
  birthDate: number | null
  startDate: number | null

  /** The key of the language; empty for the default. */
  locale: string
  startingPage: string | null
  autoLogout: string
  forceDateForTimeago: boolean

  zubs: { ID: number; showImage: boolean }[]
  groups: GroupRecord[]
  connections: Connection[]
  /** The areas that an outside member is kept from; none for a member of the house. */
  isExternal?: string[]
  absence: { startTime: number | null; endTime: number | null; standIn: Recipient[] }
  pwd1: string
  pwd2: string
  /** What a new member is to be welcomed with, for the next try if the registration fails. */
  welcomeText?: string
}

export function emptyProfile(): Profile {
  return {
    givenName: '',
    surName: '',
    addTitle: false,
    titlePrefix: '',
    titleSuffix: '',
    hideTitles: false,
    gender: '',
    chosenGender: '',
    position: '',
    department: '',
    telefon: '',
    personnelNumber: '',
    email: '',
    emailConfirm: '',
    hideEmail: false,
    birthDate: null,
    startDate: null,
    locale: '',
    startingPage: null,
    autoLogout: '-1',
    forceDateForTimeago: false,
    zubs: [],
    groups: [],
    connections: [],
    pwd1: '',
    pwd2: '',
    absence: { startTime: null, endTime: null, standIn: [] },
  }
}
