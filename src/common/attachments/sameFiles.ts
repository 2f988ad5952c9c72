import type { FileRef } from '@/core/files/fileLinks'
import { toNumber } from '@/lib/wire'
import { pathOf } from './attachmentRecord'

/** The files that a form named when it was sent. */
export type SaidFiles = [stored: [ID: FileRef['ID'], fileName?: string | null][], ...rest: unknown[]]

/** The server may have given the file another ID with its item, or another place. */
function isSameFile(one: FileRef, other: FileRef): boolean {
  const namesOf = (file: FileRef) => [toNumber(file.ID), pathOf(file).replace(/\?.*/s, '')]
  return namesOf(one).some((name, index) => Boolean(name) && name === namesOf(other)[index])
}

export const hasSameFiles = (sent: readonly FileRef[], stored: readonly FileRef[]): boolean =>
  stored.length === sent.length && sent.every((file) => stored.some((other) => isSameFile(file, other)))

/** Photos often have neither words nor a name of their own, and the member may be sending some from another phone, too. */
export const hasSaidFiles = ([said]: SaidFiles = [[]], stored: readonly FileRef[]): boolean =>
  hasSameFiles(
    said.map(([ID, fileName]) => ({ ID, fileName })),
    stored,
  )
