/**
 * The layers, lowest first. A folder may import from its own row and the rows above it
 * in this list; folders in one row do not see each other's insides.
 */
const LAYERS = [
  ['platform'],
  ['core'],
  ['data'],
  ['settings'],
  ['remote'],
  ['location'],
  ['shared'],
  ['actions', 'widgets', 'applets', 'forms'],
  [
    'cards',
    'offers',
    'rewards',
    'messages',
    'commerce',
    'payments',
    'places',
    'scanning',
    'media',
    'engagement',
    'notifications',
    'sharing',
    'links',
    'account',
    'debug',
  ],
  ['reception'],
  ['app'],
];

const folders = (names) => `^src/(${names.join('|')})/`;

const upward = LAYERS.slice(0, -1).map((layer, index) => ({
  name: `no-upward-import-from-${layer[0]}`,
  comment: `${layer.join(', ')} must not know the floors above`,
  severity: 'error',
  from: { path: folders(layer) },
  to: { path: folders(LAYERS.slice(index + 1).flat()) },
}));

const neighbours = LAYERS.filter((layer) => layer.length > 1).map((layer) => ({
  name: `published-files-only-${layer[0]}`,
  comment:
    'a neighbour is used through its top-level files, never through its subfolders; tests have its stand-ins, too',
  severity: 'error',
  from: { path: `^src/(${layer.join('|')})/` },
  to: { path: folders(layer), pathNot: ['^src/$1/', '^src/[^/]+/([^/]+\\.tsx?$|testing/)'] },
}));

/** Offered to screens that don't exist yet, or only declare types of events. */
const OFFERED = [
  'cards/useCardBadge',
  'cards/useCardsRenderData',
  'commerce/events',
  'engagement/PermissionPrimerModal',
  'engagement/primerState',
  'media/useUserImageStorage',
  'notifications/useNotification',
  'offers/useOffers',
  'offers/useTickets',
  'rewards/useRewards',
  'widgets/events',
];

/** The dashboard and tests look everywhere. A table of verbs lies beside its command's class, which loads it. */
const offers = LAYERS.slice(-4, -1)
  .flat()
  .map((feature) => ({
    name: `top-of-${feature}-is-offered`,
    comment: 'what nobody outside the folder uses lies in one of its subfolders',
    severity: 'error',
    from: { path: '^src/', pathNot: [`^src/(?:${feature}|debug)/`, '\\.test\\.tsx?$', '/testing/'] },
    module: {
      path: `^src/${feature}/[^/]+$`,
      pathNot: ['\\.test\\.tsx?$', 'Verbs\\.ts$', `^src/(?:${OFFERED.join('|')})\\.ts$`],
      numberOfDependentsLessThan: 1,
    },
  }));

/** Libraries that speak to the phone; everything above src/platform uses the contracts there. */
const PHONE_LIBRARIES = [
  'expo',
  'expo-(?!blur|linear-gradient|image/|image$|status-bar)[a-z-]+',
  'react-native-mmkv',
  'react-native-nitro-(?:modules|image)',
  'react-native-vision-camera[a-z-]*',
  'zxing-wasm',
  '@stripe/stripe-react-native',
  'react-native-maps',
  'react-native-nfc-manager',
  'react-native-passkeys',
  'react-native-webview',
  '@react-native-community/netinfo',
  '@react-native-async-storage/async-storage',
  '@sentry/react-native',
  '@sqlite\\.org/sqlite-wasm',
  'leaflet',
].join('|');

module.exports = {
  forbidden: [
    ...upward,
    ...neighbours,
    ...offers,
    {
      name: 'no-cycles',
      comment: 'move the shared piece to a leaf that both can import',
      severity: 'error',
      from: {},
      to: { circular: true, viaOnly: { dependencyTypesNot: ['type-only'] } },
    },
    {
      name: 'phone-only-behind-platform',
      comment: 'libraries of the phone are reached through src/platform',
      severity: 'error',
      from: { path: '^src/(?!platform/)', pathNot: '\\.test\\.tsx?$' },
      to: { path: `node_modules/(${PHONE_LIBRARIES})(/|$)` },
    },
    {
      name: 'one-door-to-late-code',
      comment:
        'only libraries, texts, the cipher of codes and tables of verbs are loaded by an import() of their own: src/app/later.ts says why',
      severity: 'error',
      from: { path: '^src/(?!app/gallery/)', pathNot: '\\.test\\.tsx?$' },
      to: { dynamic: true, path: '^src/(?!app/later|core/i18n/tables/|core/crypto/codeCipher|.*Verbs\\.ts$)' },
    },
    {
      name: 'verbs-stand-alone',
      comment: 'what a table of verbs shares with the app beyond its core would be loaded before the first screen',
      severity: 'error',
      from: { path: '^src/.*Verbs\\.ts$' },
      to: { pathNot: '^src/core/', dependencyTypesNot: ['type-only'] },
    },
    {
      name: 'one-door-to-debug',
      comment: 'only that door is shut in a released app, and tools/release.ts looks at no other',
      severity: 'error',
      from: { path: '^src/(?!debug/|app/party/areas/debug\\.ts)' },
      to: { path: '^src/debug/' },
    },
    {
      name: 'no-tools-in-app',
      comment: 'the app never imports its development tools',
      severity: 'error',
      from: { path: '^src/', pathNot: '\\.test\\.tsx?$|/testing/' },
      to: { path: '^(tools|e2e)/' },
    },
    {
      name: 'no-unresolved',
      severity: 'error',
      from: { path: '^src/' },
      to: { couldNotResolve: true },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: {
      extensions: ['.ts', '.tsx', '.js', '.json'],
      exportsFields: ['exports'],
      conditionNames: ['import', 'require', 'node', 'default', 'types'],
    },
  },
};
