/*
 * Compares and combines lists of recipients by their refs, keeping the order of the lists given.
 */
import { recipientResult, type Recipient } from './recipientRef'

type People = readonly Recipient[]

/**
 * The ref includes the type, so member 5 ("5/u") and group 5 ("5/g") are different.
 */
const isSame = (a: Recipient, b: Recipient) => recipientResult(a).ref === recipientResult(b).ref

export const without = (list: People, gone: People): Recipient[] =>
  list.filter((one) => !gone.some((other) => isSame(one, other)))

/** Each member and group once. */
export const union = (list: People, more: People): Recipient[] => [...list, ...without(more, list)]
