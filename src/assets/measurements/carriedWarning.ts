const warnings = new Map<number, string>()

/** The server's warning about a saved reading, on its way from the form to the asset's detail. */
export const carriedWarning = {
  leave: (assetID: number, text: string): void => void warnings.set(assetID, text),
  take(assetID: number): string {
    const text = warnings.get(assetID) ?? ''
    warnings.delete(assetID)
    return text
  },
}
