import { shallowReactive } from 'vue'
import type { RecipientSearch } from '../pickers/recipients/RecipientSearch'

interface ShortCode {
  shortCode: string
  description: string
}

/** What an editor offers. A zub's `editorOptions` are laid over it with `Object.assign`. */
export interface EditorSettings {
  /** Its results are the mention suggestions; without it there are no mentions. */
  searchApi?: RecipientSearch | null
  shortCodes: ShortCode[]
  twitterSmileys: boolean
  enableEmoticons: boolean
  enableMediaTool: boolean
  enableFormatOpt: boolean
  enableAttatchments: boolean
  /** No toolbar. */
  useSimpleTextField: boolean
  /** The length limit where there is no `charCount`. */
  maxCharCount: number
  contentType: 'text/html' | 'text/plain'
  /** The length limit, markup included; 0 for none. */
  charCount?: number
  hideAtUserAddressing?: boolean
  /** The absence notes of the member mentioned last, which show for as long as that `link` stands in the text. */
  infos?: { text: string; link: string }[]
}

export interface EditorOptions extends EditorSettings {
  setSearchApi(api?: RecipientSearch | null): void
  addShortCode(shortCode: string, description: string): void
  setShortCodes(list: readonly ShortCode[]): void
  setEnableFormatOpt(flag: boolean): void
}

export const editorsApi = {
  /** A fresh, reactive record. It is apart from the editor, so that its owner can fill it before there is one. */
  get(): EditorOptions {
    const options: EditorOptions = shallowReactive<EditorOptions>({
      shortCodes: shallowReactive([]),
      twitterSmileys: true,
      enableEmoticons: true,
      enableMediaTool: true,
      enableFormatOpt: true,
      enableAttatchments: true,
      useSimpleTextField: false,
      maxCharCount: 0,
      contentType: 'text/html',

      setSearchApi(api) {
        options.searchApi = api
      },
      addShortCode(shortCode, description) {
        options.shortCodes.push({ shortCode, description })
      },
      setShortCodes(list) {
        const codes = list.map(({ shortCode, description }) => ({ shortCode, description }))
        options.shortCodes.splice(0, Infinity, ...codes)
      },
      setEnableFormatOpt(flag) {
        options.enableFormatOpt = flag
        options.contentType = flag ? 'text/html' : 'text/plain'
      },
    })
    return options
  },
}
