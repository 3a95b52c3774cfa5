/**
 * Builds for China have another map and another push service. ORVIK_CHINA links both, here and in `react-native.config.js`,
 * which leaves out the libraries that are no Expo modules.
 */
const { withAppBuildGradle, withSettingsGradle } = require('expo/config-plugins');
const { replaceOnce } = require('./template');

const withoutMap = (config) =>
  withSettingsGradle(config, (result) => {
    result.modResults.contents = replaceOnce(
      result.modResults.contents,
      /expoAutolinking\.useExpoModules\(\)/,
      "expoAutolinking.exclude = ['expo-gaode-map']\n$&",
    );
    return result;
  });

const PUSH_KEYS = `$&
        manifestPlaceholders = [JPUSH_APPKEY: System.getenv('JPUSH_KEY') ?: '', JPUSH_CHANNEL: 'orvik', JPUSH_PKGNAME: applicationId]`;

const withPushKeys = (config) =>
  withAppBuildGradle(config, (result) => {
    result.modResults.contents = replaceOnce(
      result.modResults.contents,
      /defaultConfig \{\s+applicationId .+/,
      PUSH_KEYS,
    );
    return result;
  });

module.exports = process.env.ORVIK_CHINA ? withPushKeys : withoutMap;
