/** Gradle asks this file itself, so the setting for China must be there for it, too. */
const UNLINKED = { platforms: { android: null, ios: null } };
const FOR_CHINA = { 'jcore-react-native': UNLINKED, 'jpush-react-native': UNLINKED };

module.exports = {
  dependencies: {
    // iPhones show notifications by another library, and only one of them can hear what becomes of them.
    'react-native-notify-kit': { platforms: { ios: null } },
    ...(process.env.ORVIK_CHINA ? {} : FOR_CHINA),
  },
};
