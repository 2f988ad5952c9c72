import type { Component } from 'vue'
import DialogStand from './DialogStand.vue'
import { lazyComponent, type Loader } from './lazyComponent'

/** For `dialogs.open`: a dialog that few members open, or that brings a lot of code with it. */
export const lazyDialog = <Dialog extends Component>(loader: Loader<Dialog>) =>
  lazyComponent(loader, DialogStand)
