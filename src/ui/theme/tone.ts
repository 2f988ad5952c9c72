/** What a colour says. Set as `data-tone`, it gives an element the variables `--tone` and `--tone-soft`. */
export type Tone = 'neutral' | 'accent' | 'success' | 'warning' | 'danger' | 'info' | 'special'
