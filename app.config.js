/** Adds to app.json what belongs to the owner of a build and not into the repository. */
module.exports = ({ config }) => ({
  ...config,
  android: { ...config.android, googleServicesFile: process.env.GOOGLE_SERVICES_JSON },
});
