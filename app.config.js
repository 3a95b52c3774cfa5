/** Google draws the map on Android phones; Apple's needs no key. */
const MAPS = ['react-native-maps', { androidGoogleMapsApiKey: process.env.GOOGLE_MAPS_ANDROID_KEY }];
const domain = process.env.EXPO_PUBLIC_DOMAIN || 'orvik.example';

/** Adds to app.json what belongs to the owner of a build and not into the repository. */
module.exports = ({ config }) => ({
  ...config,
  plugins: [...config.plugins, MAPS],
  android: { ...config.android, googleServicesFile: process.env.GOOGLE_SERVICES_JSON },
  // Passkeys belong to a host, which must name this app in its turn.
  ios: { ...config.ios, associatedDomains: [`webcredentials:app.${domain}`] },
});
