import { computed, onWatcherCleanup, shallowRef, watch, watchEffect, type Ref } from 'vue'
import { hasFormat, insertText, toggleFormat, type FormatCommand } from '@/ui/markup/editable'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { withMovedFile, withoutFile } from '../uploads/attachmentHtml'
import type { UploadApi } from '../uploads/uploads'
import { editorsApi, type EditorSettings } from './editorsApi'
import { useMentions } from './mentions/useMentions'
import { usePaste } from './paste/usePaste'
import { useContentBinding } from './useContentBinding'

export interface EditorProps {
  /** From `editorsApi.get()`. Without it there are no mentions and no length limit. */
  editorApi?: EditorSettings
  /** Takes pasted pictures, and signs the ones in the text. Its `insertFile` writes into this editor. */
  uploadApi?: UploadApi
  /** "plain" makes the model text with line breaks. */
  mode?: 'plain'
  /** Pasted pictures become attachments but stay out of the text. */
  disablePasteImageToContent?: boolean
}

const FORMATS: FormatCommand[] = ['bold', 'italic', 'insertUnorderedList']

export function useEditor(
  area: Readonly<Ref<HTMLElement | null>>,
  model: Ref<string | null>,
  props: EditorProps,
) {
  const defaults = editorsApi.get()
  const options = computed(() => props.editorApi ?? defaults)
  const isPlain = () => props.mode === 'plain'

  const content = useContentBinding(area, model, {
    isPlain,
    attachments: () => props.uploadApi?.uploaded ?? [],
  })
  const { caret, insertHtml } = content
  const mentions = useMentions(() => options.value, caret, content.placeHtml)
  const paste = usePaste({
    uploadApi: () => props.uploadApi,
    isPlain,
    showsImages: () => !props.disablePasteImageToContent && !isPlain(),
    insertHtml,
  })

  watchEffect(() => {
    if (!props.uploadApi || isPlain()) return
    const takeOut = (record: AttachmentRecord) => (model.value = withoutFile(model.value ?? '', record))
    onWatcherCleanup(props.uploadApi.bindEditor({ insertHtml, takeOut }))
    onWatcherCleanup(
      props.uploadApi.on('moved', (former, record) => {
        model.value = withMovedFile(model.value ?? '', former, record)
      }),
    )
  })

  const isFull = computed(() => {
    const limit = Number(options.value.charCount) || options.value.maxCharCount
    return limit > 0 && (model.value?.length ?? 0) >= limit
  })

  /** A phone's keyboard composes words, which cannot be refused. One begun at the limit is taken back when it ends. */
  let textAtLimit: string | null = null

  const formats = shallowRef<FormatCommand[]>([])
  watch(caret.range, () => {
    // Only a toolbar shows them, and asking for them takes its time at every key.
    if (!options.value.useSimpleTextField) formats.value = FORMATS.filter(hasFormat)
  })

  return {
    options,
    mentions,
    paste,
    isFull,
    formats,
    insertHtml,
    focus: caret.restore,

    format: (command: FormatCommand): void => {
      caret.restore()
      toggleFormat(command)
    },

    type: (text: string): void => {
      caret.restore()
      if (!isFull.value) insertText(text)
    },

    /** For the editable element. */
    listeners: {
      input: content.read,
      keydown: mentions.onKeydown,
      blur: mentions.clearSearch,
      /** The web view gives the focus for it, but no caret. */
      click({ target }: MouseEvent): void {
        if (target instanceof HTMLImageElement) caret.moveBehind(target)
      },
      compositionstart: () => {
        textAtLimit = isFull.value ? model.value : null
      },
      compositionend(): void {
        if (textAtLimit && (model.value?.length ?? 0) > textAtLimit.length) model.value = textAtLimit
      },
      paste: (event: ClipboardEvent) => (isFull.value ? event.preventDefault() : paste.onPaste(event)),
      beforeinput(event: InputEvent): void {
        if (isFull.value && event.inputType.startsWith('insert')) event.preventDefault()
        else if (event.inputType === 'insertParagraph') content.beforeNewLine()
      },
    },
  }
}
