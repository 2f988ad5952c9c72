/** Top to bottom: a folder may import only from the rows above its own. */
const layers = [
  ['lib'],
  ['platform'],
  ['i18n'],
  ['ui'],
  ['core'],
  ['shell'],
  ['common'],
  ['tasks'],
  ['housekeeping', 'chat', 'posts', 'handbook', 'calendar'],
  ['assets'],
  ['analytics'],
  ['home', 'login'],
  ['app'],
]

/**
 * Each folder may reach itself and the rows before its own, while every other folder under src is
 * an error. For `i18n` in the third row, `pathNot` becomes `^src/(lib|platform|i18n)/`. Neighbours
 * in one row, such as `chat` and `posts`, may therefore not import each other. A new folder needs
 * a place in `layers`: without one it gets no rule of its own, and no listed folder may import it.
 */
const layerRules = layers.flatMap((row, index) =>
  row.map((folder) => ({
    name: `layer-${folder}`,
    severity: 'error',
    from: { path: `^src/${folder}/` },
    to: { path: '^src/[^/]+/', pathNot: `^src/(${[...layers.slice(0, index).flat(), folder].join('|')})/` },
  })),
)

// Rules within `forbidden` add up, so an import must pass all that match it, the layers as well as
// the special cases.
module.exports = {
  forbidden: [
    ...layerRules,
    { name: 'no-circles', severity: 'error', from: {}, to: { circular: true } },
    {
      name: 'sending-stands-alone',
      severity: 'error',
      from: { path: '^src/common/sending/' },
      to: { path: '^src/common/', pathNot: '^src/common/(sending|unsent)/' },
    },
    {
      name: 'plugins-behind-ports',
      severity: 'error',
      from: { path: '^src/', pathNot: '^src/platform/' },
      to: { path: 'capacitor|cordova' },
    },
    {
      name: 'client-stands-alone',
      severity: 'error',
      from: { path: '^src/' },
      to: { path: '^(demo-server|e2e|bench|tools)/' },
    },
    {
      name: 'demo-server-shares-only-types',
      severity: 'error',
      from: { path: '^demo-server/' },
      to: { path: '^src/', dependencyTypesNot: ['type-only'] },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsConfig: { fileName: 'tsconfig.json' },
    tsPreCompilationDeps: true,
    enhancedResolveOptions: {
      exportsFields: ['exports'],
      conditionNames: ['import', 'require', 'node', 'default', 'types'],
      extensions: ['.ts', '.js', '.vue', '.json'],
    },
  },
}
