// The router reads at once where it had scrolled, and catches the failure when this tab has nothing stored yet. To say
// where an error came from, the engine parses the whole file a second time, which every start would wait for.
try {
  sessionStorage['vue-router:scroll'] ??= '{}'
} catch {
  // Without a storage the router does without it too.
}
