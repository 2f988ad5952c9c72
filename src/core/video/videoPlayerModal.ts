import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import VideoPlayerDialog from './VideoPlayerDialog.vue'

export const videoPlayerModal = {
  /** Plays the video whose preview picture, or whose own file, lies at this address. */
  open(address: string | null | undefined): DialogHandle | false {
    if (!address) return false
    return dialogs.open(VideoPlayerDialog, { videoUrl: address })
  },
}
