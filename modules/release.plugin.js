/**
 * What the generated Android project needs beyond its template. A release is signed with the key that the
 * environment names; without one it keeps the template's, which no store takes.
 */
const {
  withAndroidManifest,
  withAppBuildGradle,
  withGradleProperties,
  withMainApplication,
  withProjectBuildGradle,
} = require('expo/config-plugins');
const { replaceOnce } = require('./template');

/** It has the address of the web view's file provider, and only one of the two would get it: the photos of pages. */
const PROVIDER = { 'android:name': 'com.reactnativestripesdk.StripeFileProvider', 'tools:node': 'remove' };
/** React Native follows these by itself. Android would start the screens anew. */
const FOLLOWED = ['fontScale', 'density'];

/** From 600 points of width on Android forgets that the app stands upright, but for this as long as it honours it. */
const UPRIGHT = {
  'android:name': 'android.window.PROPERTY_COMPAT_ALLOW_RESTRICTED_RESIZABILITY',
  'android:value': 'true',
};

const withManifest = (config) =>
  withAndroidManifest(config, (result) => {
    const [application] = result.modResults.manifest.application;
    application.provider = [...(application.provider ?? []), { $: PROVIDER }];
    application.property = [...(application.property ?? []), { $: UPRIGHT }];
    const { $: main } = application.activity.find(({ $ }) => $['android:name'] === '.MainActivity');
    main['android:configChanges'] = [...new Set([...main['android:configChanges'].split('|'), ...FOLLOWED])].join('|');
    return result;
  });

const DELEGATE = 'androidx.appcompat.app.AppCompatDelegate';

/** The first window already asks for it; told later, a phone set to light keeps a nearly white bar below dark screens. */
const withDarkness = (config) =>
  withMainApplication(config, (result) => {
    result.modResults.contents = replaceOnce(
      result.modResults.contents,
      /super\.onCreate\(\)/,
      `$&\n    ${DELEGATE}.setDefaultNightMode(${DELEGATE}.MODE_NIGHT_YES)`,
    );
    return result;
  });

const KEY = `
        if (System.getenv('ORVIK_KEYSTORE')) release {
            storeFile file(System.getenv('ORVIK_KEYSTORE'))
            storePassword System.getenv('ORVIK_KEYSTORE_PASSWORD')
            keyAlias System.getenv('ORVIK_KEY_ALIAS')
            keyPassword System.getenv('ORVIK_KEY_PASSWORD')
        }`;

const withSigning = (config) =>
  withAppBuildGradle(config, (result) => {
    const keys = replaceOnce(result.modResults.contents, /signingConfigs \{/, (start) => start + KEY);
    result.modResults.contents = replaceOnce(
      keys,
      /(buildTypes \{[\s\S]*?release \{[\s\S]*?signingConfig )signingConfigs\.debug/,
      "$1signingConfigs.findByName('release') ?: signingConfigs.debug",
    );
    return result;
  });

/** The template's half a gigabyte for classes runs out when a release's libraries are checked one after the other. */
const MEMORY = '-Xmx4096m -XX:MaxMetaspaceSize=1536m';

const withMemory = (config) =>
  withGradleProperties(config, (result) => {
    const line = result.modResults.find(({ key }) => key === 'org.gradle.jvmargs');
    if (!line) throw new Error('The template names no org.gradle.jvmargs');
    line.value = MEMORY;
    return result;
  });

/** The template reads the wished version of Kotlin for the libraries alone, and not for the compiler. */
const withKotlin = (config) =>
  withProjectBuildGradle(config, (result) => {
    result.modResults.contents = replaceOnce(
      result.modResults.contents,
      /'org\.jetbrains\.kotlin:kotlin-gradle-plugin'/,
      "$& + (findProperty('android.kotlinVersion') ? ':' + findProperty('android.kotlinVersion') : '')",
    );
    return result;
  });

module.exports = (config) => withKotlin(withMemory(withSigning(withDarkness(withManifest(config)))));
