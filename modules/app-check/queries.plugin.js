/**
 * Declares the apps that Orvik looks for. Android answers "not installed" for every package
 * and link scheme that is not named in the manifest, and iOS for every such scheme.
 */
const { withAndroidManifest, withInfoPlist } = require('expo/config-plugins');

const VIEW = { 'android:name': 'android.intent.action.VIEW' };

const withQueries = (config, { packages, schemes }) =>
  withAndroidManifest(config, (result) => {
    const { manifest } = result.modResults;
    const [queries = {}] = manifest.queries ?? [];
    queries.package = [...(queries.package ?? []), ...packages.map((name) => ({ $: { 'android:name': name } }))];
    queries.intent = [
      ...(queries.intent ?? []),
      ...schemes.map((scheme) => ({ action: [{ $: VIEW }], data: [{ $: { 'android:scheme': scheme } }] })),
    ];
    manifest.queries = [queries];
    return result;
  });

const withQuerySchemes = (config, { schemes }) =>
  withInfoPlist(config, (result) => {
    result.modResults.LSApplicationQueriesSchemes = schemes;
    return result;
  });

module.exports = (config, asked) => withQuerySchemes(withQueries(config, asked), asked);
