/**
 * Two projects: `logic` runs *.test.ts in plain Node and is the fast half; `ui` runs
 * *.test.tsx with React Native's preset. Both see the browser's platform adapters, so
 * a test drives the phone through the same stand-ins as the app in the browser.
 *
 * Services may show dialogs, which plain Node can't draw but has to load: with the browser's React Native it can.
 */

// Ahead of UTC and with summer time, as where most people live: in UTC a date that is a day off looks right.
process.env.TZ ??= 'Europe/Berlin';

const moduleNameMapper = {
  // Its package names no file for those who `require` it.
  '^@bwip-js/generic$': '<rootDir>/node_modules/@bwip-js/generic/dist/bwip-js-gen.mjs',
  '^@/platform/([^/]+)$': ['<rootDir>/src/platform/$1/index.web', '<rootDir>/src/platform/$1/index'],
  '^@/(.*)$': '<rootDir>/src/$1',
};
const esm = [
  '@bwip-js',
  // Where the build settings (process.env.EXPO_PUBLIC_…) are read from.
  'expo/virtual',
  '@noble',
  '@sqlite.org',
  'immer',
  'react-redux',
  'supercluster',
  'kdbush',
  // Its own checks decide what Android shows.
  'react-native-notify-kit',
  // Under the renderer of HTML.
  'stringify-entities',
  'character-entities-(html4|legacy)',
].join('|');

const dynamicImport = require.resolve('./jest.dynamicImport.js');
const PLAIN = { '@bwip-js/.+\\.mjs$': require.resolve('./jest.plainModule.js') };
const SCRIPTS = '\\.[jt]sx?$';
const [babelJest, phoneOptions] = require('jest-expo/jest-preset').transform[SCRIPTS];

// These files name all of the app, or screens of services, of which a test needs little.
const AREAS = '/src/(app/party/areas/\\w+|payments/paymentSheet|payments/recovery/\\w+)\\.ts$';
const lazily = { plugins: [dynamicImport], presets: [require.resolve('./jest.lazyImports.js')] };

module.exports = {
  // Ends what hangs. Nothing else depends on it, so a busy machine may take its time.
  testTimeout: 60_000,
  projects: [
    {
      displayName: 'logic',
      testEnvironment: 'node',
      transform: {
        ...PLAIN,
        '\\.png$': 'jest-expo/src/preset/assetFileTransformer.js',
        [AREAS]: ['babel-jest', { configFile: false, babelrc: false, ...lazily }],
        '\\.[cm]?[jt]sx?$': [
          'babel-jest',
          { configFile: false, babelrc: false, presets: ['babel-preset-expo'], plugins: [dynamicImport] },
        ],
      },
      transformIgnorePatterns: [`/node_modules/(?!(${esm})/)`],
      moduleNameMapper: { ...moduleNameMapper, '^react-native$': 'react-native-web' },
      testMatch: ['<rootDir>/(src|tools)/**/*.test.ts'],
    },
    {
      displayName: 'ui',
      preset: 'jest-expo',
      transform: {
        ...PLAIN,
        [AREAS]: [babelJest, { ...phoneOptions, ...lazily }],
        [SCRIPTS]: [babelJest, { ...phoneOptions, plugins: [dynamicImport] }],
      },
      resolver: 'react-native-worklets/jest/resolver',
      moduleNameMapper: {
        ...moduleNameMapper,
        '^@gorhom/bottom-sheet$': '<rootDir>/src/shared/ui/modals/testing/bottomSheet',
      },
      transformIgnorePatterns: [
        `/node_modules/(?!((jest-)?react-native|@react-native|expo|@expo|@react-navigation|@sentry/react-native|@gorhom|${esm})/?)`,
        '/node_modules/react-native-reanimated/plugin/',
        '/node_modules/@react-native/babel-preset/',
      ],
      setupFiles: ['react-native-gesture-handler/jestSetup'],
      setupFilesAfterEnv: ['<rootDir>/jest.setup.js'],
      testMatch: ['<rootDir>/src/**/*.test.tsx'],
    },
  ],
};
