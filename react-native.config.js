/** Only builds for China have these. Gradle asks this file itself, so the setting must be there for it, too. */
const UNLINKED = { platforms: { android: null, ios: null } };

module.exports = process.env.ORVIK_CHINA
  ? {}
  : { dependencies: { 'jcore-react-native': UNLINKED, 'jpush-react-native': UNLINKED } };
