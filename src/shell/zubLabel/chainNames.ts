import { shallowReactive } from 'vue'

/** The names of a chain's zubs that the member is not in. What one label is told, all of them know. */
export const chainNames = shallowReactive(new Map<number, string>())
