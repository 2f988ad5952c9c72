/*
 * Draws a lone heading, for a route loaded on demand.
 */
import { h } from 'vue'

export default { render: () => h('h1', 'Empty') }
