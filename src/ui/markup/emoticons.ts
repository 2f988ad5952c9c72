/** ©, ® and ™ have emoji forms, but in running text they are meant as plain signs. */
const PLAIN_SIGNS = ['a9', 'ae', '2122']

export const emojiImageOptions = {
  className: '',
  size: 20,
  /** The picture for an emoji's hexadecimal code; false when it stays text. */
  callback(icon: string, { size, ext }: { size: number | string; ext: string }): string | false {
    return !PLAIN_SIGNS.includes(icon) && `/images/tw-emoticons/${size}/${icon}${ext}`
  },
}

export function isEmoticonUrl(url: string | null | undefined): boolean {
  return /\/images\/(tw-)?emoticons\//.test(url ?? '')
}
