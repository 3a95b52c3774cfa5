const { infoPlist, locales, privacyManifests } = require('./modules/iphone');

/** Google draws the map on Android phones; Apple's needs no key. */
// Without an entry for the key Google's part ends the app when a map is opened; with a wrong one the map stays empty.
const MAPS = ['react-native-maps', { androidGoogleMapsApiKey: process.env.GOOGLE_MAPS_ANDROID_KEY || 'none' }];

const GAODE = {
  androidKey: process.env.GAODE_MAPS_ANDROID_KEY,
  // It would ask in Chinese whatever the phone speaks.
  locationDescription: infoPlist.NSLocationWhenInUseUsageDescription,
};

/** The app knows by this ending that it was built for China. */
const CHINA = process.env.ORVIK_CHINA
  ? { ending: '.86', plugins: [['expo-gaode-map', GAODE]] }
  : { ending: '', plugins: [] };

const domain = process.env.EXPO_PUBLIC_DOMAIN || 'orvik.example';

/** Links to these open the app, once the hosts name it in their turn. Codes that are printed lie on "code". */
const HOSTS = [
  process.env.EXPO_PUBLIC_SHORT_LINK_HOST || `go.${domain}`,
  ...['app', 'menu', 'card', 'receipt', 'code'].map((name) => `${name}.${domain}`),
];
const LINKS = {
  action: 'VIEW',
  autoVerify: true,
  data: HOSTS.map((host) => ({ scheme: 'https', host })),
  category: ['BROWSABLE', 'DEFAULT'],
};

/** Adds to app.json what belongs to the owner of a build and not into the repository. */
module.exports = ({ config }) => ({
  ...config,
  version: config.version + CHINA.ending,
  plugins: [...config.plugins, MAPS, ...CHINA.plugins],
  android: { ...config.android, googleServicesFile: process.env.GOOGLE_SERVICES_JSON, intentFilters: [LINKS] },
  locales,
  ios: {
    ...config.ios,
    infoPlist,
    privacyManifests,
    // Apple takes no fourth number in a version, but a second one in the build's.
    version: config.version,
    buildNumber: config.ios.buildNumber + CHINA.ending,
    // Passkeys belong to a host, which must name this app in its turn.
    associatedDomains: [`webcredentials:app.${domain}`, ...HOSTS.map((host) => `applinks:${host}`)],
  },
});
