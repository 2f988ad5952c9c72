import type { Component } from 'vue'
import { lazyComponent, type Loader } from './lazyComponent'
import PartStand from './PartStand.vue'

/** The same for a part of a screen or dialog. */
export const lazyPart = <Part extends Component>(loader: Loader<Part>) => lazyComponent(loader, PartStand)
