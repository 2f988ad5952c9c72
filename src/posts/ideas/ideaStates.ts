import { t } from '@/i18n/lang'

/** One of the five states of an idea, which the server names by a colour. */
export interface IdeaStateRecord {
  color: string
  /** What the state is drawn with. */
  background: string
  /** The heading of a list of ideas in this state. */
  stateWording: string
  stateText: string
  /** The choice that leads to the state. */
  text: string
  /** What the text is that goes with a change to it. */
  resultText: string
}

/** In their usual order. Looked up anew on every call, so that a change of language shows. */
export const ideaStates = (): IdeaStateRecord[] => [
  {
    color: 'yellow',
    background: '#FBD300',
    stateWording: t('Ideas in discussion', 'ideas'),
    stateText: t('In discussion', 'ideas'),
    text: t('In discussion', 'ideas'),
    resultText: '',
  },
  {
    color: 'blue',
    background: '#077CE0',
    stateWording: t('Ideas in implementation', 'ideas'),
    stateText: t('In implementation', 'ideas'),
    text: t('Implementation', 'ideas'),
    resultText: t('status', 'ideas'),
  },
  {
    color: 'orange',
    background: '#FC9136',
    stateWording: t('Ideas for later', 'ideas'),
    stateText: t('For later', 'ideas'),
    text: t('For later', 'ideas'),
    resultText: t('status', 'ideas'),
  },
  {
    color: 'red',
    background: '#ED6162',
    stateWording: t('Ideas discarted', 'ideas'),
    stateText: t('Discarded', 'ideas'),
    text: t('Discarded', 'ideas'),
    resultText: t('reason', 'ideas'),
  },
  {
    color: 'green',
    background: '#80C35C',
    stateWording: t('Ideas accomplished', 'ideas'),
    stateText: t('Accomplished', 'ideas'),
    text: t('Accomplished', 'ideas'),
    resultText: t('result', 'ideas'),
  },
]

/** Nothing for a colour that is no state. */
export const ideaStateOf = (color: string): IdeaStateRecord | undefined =>
  ideaStates().find((state) => state.color === color)
