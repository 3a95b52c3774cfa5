/** Gradle asks this file itself, so the setting for China must be there for it, too. */
const UNLINKED = { platforms: { android: null, ios: null } };
/** Apple's own push service can be reached there. */
const ANDROID_ONLY = { platforms: { ios: null } };
const forChina = process.env.ORVIK_CHINA ? ANDROID_ONLY : UNLINKED;
/** Web views that give a page nothing by themselves: `modules/web-data`. */
const GUARDED = {
  packageImportPath: 'import me.orvik.webdata.GuardedWebViewPackage;',
  packageInstance: 'new GuardedWebViewPackage()',
};

module.exports = {
  dependencies: {
    // iPhones show notifications by another library, and only one of them can hear what becomes of them.
    'react-native-notify-kit': ANDROID_ONLY,
    'react-native-webview': { platforms: { android: GUARDED } },
    'jcore-react-native': forChina,
    'jpush-react-native': forChina,
  },
};
