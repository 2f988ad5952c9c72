export interface PluralRule {
  /** In the count `n`; gives the index of the form to show. */
  expression: string
  /** How many forms a counted text has. */
  forms: number
  /** The first form also serves other counts than 1, such as 0 or 21, and then has to name the count. */
  isFirstForMany?: boolean
}

const FEW = 'n%10>=2 && n%10<=4 && (n%100<10 || n%100>=20)'

export const plurals = {
  one: { expression: '(n != 1)', forms: 2 },
  aboveOne: { expression: '(n > 1)', forms: 2, isFirstForMany: true },
  /** No difference is made: the second form is always shown. */
  none: { expression: '1', forms: 2 },
  slavic: { expression: `n%10==1 && n%100!=11 ? 0 : ${FEW} ? 1 : 2`, forms: 3, isFirstForMany: true },
  polish: { expression: `n==1 ? 0 : ${FEW} ? 1 : 2`, forms: 3 },
  czech: { expression: 'n==1 ? 0 : n>=2 && n<=4 ? 1 : 2', forms: 3 },
  lithuanian: {
    expression: 'n%10==1 && n%100!=11 ? 0 : n%10>=2 && (n%100<10 || n%100>=20) ? 1 : 2',
    forms: 3,
    isFirstForMany: true,
  },
  romanian: { expression: 'n==1 ? 0 : n==0 || (n%100>0 && n%100<20) ? 1 : 2', forms: 3 },
} satisfies Record<string, PluralRule>
