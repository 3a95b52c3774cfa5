const domain = process.env.EXPO_PUBLIC_DOMAIN || 'orvik.example';

/** Adds to app.json what belongs to the owner of a build and not into the repository. */
module.exports = ({ config }) => ({
  ...config,
  android: { ...config.android, googleServicesFile: process.env.GOOGLE_SERVICES_JSON },
  // Passkeys belong to a host, which must name this app in its turn.
  ios: { ...config.ios, associatedDomains: [`webcredentials:app.${domain}`] },
});
