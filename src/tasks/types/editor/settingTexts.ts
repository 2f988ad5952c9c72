/*
 * Puts the settings of a task type into words. choicesOf lists the values a kind offers with their
 * labels, and settingRows uses these lists to look up the label for a stored value, so what can be
 * chosen and what is described share one source. A row is described from a partial set of
 * settings, and a row whose setting is absent stays undefined.
 */
import { delayText } from '@/common/escalation/escalationSetting'
import { t } from '@/i18n/lang'
import { namesOf } from '@/shell/recipients/recipientNames'
import { textOnOneLine } from '@/ui/markup/inert'
import type { GenericFieldRecord } from '../../fields/fieldRecord'
import { fieldText } from '../../fields/fieldTexts'
import type { EditorKind } from '../editorKinds'
import type { Audience, SettingName, TypeSettings } from '../typeDraft'

/** The choices that the settings of a kind offer. */
export function choicesOf({ langDomain, texts, toolTree }: EditorKind) {
  // The names are keys of the stored options, by which the options row below reads them; the const
  // assertion keeps them as literal types. Their order here is also the order in the described
  // text.
  const switches = [
    { name: 'needsAcception', label: texts.optionAcception },
    { name: 'needsEvaluation', label: texts.optionEvaluation },
    { name: 'needsResult', label: texts.optionResult },
    { name: 'recipientEdit', label: t('Allow recipients to edit this entry.', langDomain) },
    { name: 'recipientDiscard', label: t('Allow recipients to discard the task.', langDomain) },
  ] as const
  // A kind with a toolTree does not offer recipientDiscard. Because the options row goes through
  // these same switches, it does not mention that flag for such a kind either.
  return {
    switches: switches.filter(({ name }) => !toolTree || name !== 'recipientDiscard'),
    priorities: [
      { value: 'low', label: t('priority_low', langDomain) },
      { value: 'normal', label: t('priority_normal', langDomain) },
      { value: 'high', label: t('priority_high', langDomain) },
      { value: 'max', label: t('priority_max', langDomain) },
    ],
    publicity: [
      { value: 'yes' as const, label: t('Public', langDomain) },
      { value: 'no' as const, label: t('Non public', langDomain) },
    ],
    completions: [
      { value: 1, label: t('By one person', langDomain) },
      { value: 0, label: t('By each recipient', langDomain) },
      { value: 2, label: t('Cooperative', langDomain) },
    ],
    /** A notification flag is named by an occasion and an addressee: "commentCreater". */
    occasions: [
      { value: 'create', label: t('About creation', langDomain) },
      { value: 'comment', label: t('About comments', langDomain) },
      { value: 'stateChange', label: t('About state changes', langDomain) },
    ],
    addressees: [
      { value: 'Creater', label: t('Creator', langDomain) },
      { value: 'Recipient', label: t('Recipients', langDomain) },
      { value: 'Subscriber', label: t('Observers', langDomain) },
    ],
  }
}

/** The settings of a kind in their order, each with its label and its value in words. */
export function settingRows(kind: EditorKind) {
  const { langDomain } = kind
  const choices = choicesOf(kind)
  // Matches strictly, so the number 1 finds "By one person" but the string '1' would not. A value
  // without a match gives an empty text.
  const labelOf = (offered: { value: unknown; label: string }[], chosen: unknown) =>
    offered.find(({ value }) => value === chosen)?.label ?? ''
  // The all flag takes precedence: the names in the list are not looked at while it is set.
  const audience = ({ list, all }: Audience) => (all ? t('All', 'tasks') : namesOf(list))

  // The type parameter ties the name to its value, so that inWords receives the type belonging to
  // that one setting.
  function row<Name extends SettingName>(
    name: Name,
    label: string,
    inWords: (value: TypeSettings[Name]) => string,
  ) {
    return {
      name,
      label,
      /** Nothing when these settings do not hold it. */
      describe(settings: Partial<TypeSettings>): string | undefined {
        // Undefined and empty differ: a missing notificationConfig gives undefined, whereas an
        // empty array turns into '' and is shown as "None".
        const value = settings[name]
        return value === undefined ? undefined : inWords(value) || t('None', langDomain)
      },
    }
  }

  // Options join the completion with the switches that are on, such as "By one person · " followed
  // by the label for needsResult. Notifications are grouped by occasion: 'commentCreater' and
  // 'commentRecipient' together give "About comments" once, without naming the addressees.
  // Escalation lists the delay of its levels, separated by commas.
  const shared = [
    row('recipients', t('Recipients', langDomain), audience),
    row('observer', t('Observers', langDomain), audience),
    row('dispatcher', t('Dispatcher', langDomain), audience),
    row('priority', t('Priority', langDomain), (value) => labelOf(choices.priorities, value)),
    row('public', t('Visibility', langDomain), (value) => labelOf(choices.publicity, value)),
    row('options', t('Options', langDomain), (options) =>
      [
        labelOf(choices.completions, options.finishType),
        ...choices.switches.filter(({ name }) => options[name]).map(({ label }) => label),
      ].join(' · '),
    ),
    row('notificationConfig', t('Notifications', langDomain), (flags) =>
      choices.occasions
        .filter(({ value }) => flags.some((flag) => flag.startsWith(value)))
        .map(({ label }) => label)
        .join(' · '),
    ),
    row('escalation', t('Escalation', langDomain), (levels) =>
      levels.map(({ escalationMinutes }) => delayText(escalationMinutes)).join(', '),
    ),
  ]
  // Default text and data type are described just for kinds without a toolTree.
  if (kind.toolTree) return shared
  return [
    ...shared,
    row('defaultText', t('Default text', langDomain), textOnOneLine),
    row('dataType', t('Data type', 'asset'), ({ name }) => name),
  ]
}

/** A tool field's value as plain text. */
export function plainFieldText(field: GenericFieldRecord): string {
  // Fields of type "text" go through textOnOneLine, as the default text above does; other types
  // are taken as fieldText gives them.
  return field.type === 'text' ? textOnOneLine(fieldText(field)) : fieldText(field)
}
