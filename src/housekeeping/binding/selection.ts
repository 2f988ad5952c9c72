/**
 * The zub of the housekeeping or maintenance screen that was open last, for the next one whose address names none. Nothing else
 * goes by it. The day is not kept: whoever comes back from elsewhere means today's rooms.
 */
export const selection: { zubID?: number } = {}
