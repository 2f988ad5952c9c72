import type { DemoArticle, NewVersion } from '../store'
import type { Drawing } from './drawings'

/** An article of the seed. A "[drawing]" in its text stands for the drawing of that name. */
export interface ArticleSketch extends Partial<Omit<DemoArticle, 'ID' | 'versions'>> {
  categoryID: number
  title: string
  text: string
  tags?: string
  createrID: number
  createTime: number
  drawing?: Drawing
  /** What the text said before, oldest first. */
  earlier?: (Partial<NewVersion> & Pick<NewVersion, 'text' | 'createTime'>)[]
  /** What somebody would like it to say. */
  proposed?: NewVersion
  readBy?: number[]
}
