/** Begins `read` now. The first call of the result takes that answer, later ones read anew. */
export function begun<Answer>(read: () => Promise<Answer>): () => Promise<Answer> {
  let first: Promise<Answer> | undefined = read()
  // Whoever takes it sees the failure.
  first.catch(() => undefined)
  return () => {
    const answer = first ?? read()
    first = undefined
    return answer
  }
}
