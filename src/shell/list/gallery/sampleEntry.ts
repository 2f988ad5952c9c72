/**
 * Plain entry data, in which `inProgress` and `inProcess` are distinct states.
 */
export interface SampleEntry {
  ID: number
  title: string
  locationID: number
  state: 'inProgress' | 'inProcess' | 'pending' | 'done'
  priority: 'max' | 'high' | 'normal'
}
