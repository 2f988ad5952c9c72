/**
 * Texts that stand side by side on a screen, each as "category: text". `check:texts` reports a translation that makes two of
 * them say the same. Add those for which that has happened, or may well happen.
 */

/** No two texts of a row may come out alike: the labels of one form, or the buttons of one question. */
export const apart: string[][] = [
  ['user: Name', 'user: First name', 'user: Last name'],
  ['tasks: Deadline', 'tasks: Repeat', 'tasks: Repetition', 'housekeeping: Interval', 'tasks: Time'],
  ['tasks: Public', 'tasks: Publication'],
  ['tasks: Type', 'tasks: Category'],
  ['report: When', 'mobileApp: Time'],
  ['report: Time duration', 'housekeeping: Interval'],
  ['housekeeping: Vacant & Waiting', 'housekeeping: Vacant & Open', 'housekeeping: Vacant & done'],
  ['housekeeping: Start', 'housekeeping: Start work'],
  ['home: Discard', 'home: Save draft', 'home: Stay'],
  ['mobileApp: Leave', 'mobileApp: Logout'],
  ['home: Exit', 'mobileApp: Logout'],
  ['user: Clear', 'user: Delete'],
]

/** What a question says beside its button "Cancel", and its other buttons. None may have the verb of "Cancel". */
export const besideCancel: string[] = [
  'mobileApp: Do you want to discard your changes?',
  'user: Are you sure you want to go back and discard your changes?',
  'comments: You have an unsaved comment. Do you really want to leave this site and discard your comment?',
  'comments: You have an other unsaved comment. Do you really want to start editing and discard your current comment?',
  'comments: You have an other unsaved comment. Do you really want to start replying and discard your current comment?',
  'home: Discard',
  'templates: Delete draft',

  'tasks: Discard',
  'tasks: You are about to discard the task for all recipients. Do you want to proceed?',
  'tasks: Discard for all',

  'handbook: Cancel deletion article version',
  'handbook: Really want to cancel deletion of the article version?',
  'handbook: Cancel deletion',

  'housekeeping: Reset stock',
  'housekeeping: Do you really want to reset the stock of this minibar?',
  'housekeeping: Reset',
  'housekeeping: Really deactivate this label?',
  'housekeeping: Deactivate',

  'checklist: Are you sure, you want to remove the whole list?',
  'checklist: Remove checklist',
  'dashboard: Reset my dashboard',
]
