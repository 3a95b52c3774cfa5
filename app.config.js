/** Google draws the map on Android phones; Apple's needs no key. */
const MAPS = ['react-native-maps', { androidGoogleMapsApiKey: process.env.GOOGLE_MAPS_ANDROID_KEY }];
const domain = process.env.EXPO_PUBLIC_DOMAIN || 'orvik.example';

/** Links to these open the app, once the hosts name it in their turn. Codes that are printed lie on "code". */
const HOSTS = ['app', 'menu', 'card', 'receipt', 'code'].map((name) => `${name}.${domain}`);
const LINKS = {
  action: 'VIEW',
  autoVerify: true,
  data: HOSTS.map((host) => ({ scheme: 'https', host })),
  category: ['BROWSABLE', 'DEFAULT'],
};

/** Adds to app.json what belongs to the owner of a build and not into the repository. */
module.exports = ({ config }) => ({
  ...config,
  plugins: [...config.plugins, MAPS],
  android: { ...config.android, googleServicesFile: process.env.GOOGLE_SERVICES_JSON, intentFilters: [LINKS] },
  // Passkeys belong to a host, which must name this app in its turn.
  ios: {
    ...config.ios,
    associatedDomains: [`webcredentials:app.${domain}`, ...HOSTS.map((host) => `applinks:${host}`)],
  },
});
