/** A selected recipient who is absent and has substitutes. */
export interface StandInProposal {
  /** The recipient, in whatever form the search keeps them. */
  userID: unknown
  /** The question whether the substitutes shall receive it too. */
  absentInformation: string
}

/** What the proposal boxes need of a recipient search. */
export interface StandInSearch<Proposal extends StandInProposal> {
  standInUserOrGroup: readonly Proposal[]
  swapStandIn(proposal: Proposal): void
  removeStandInWarning(userID: Proposal['userID'], ignore: boolean): void
}
