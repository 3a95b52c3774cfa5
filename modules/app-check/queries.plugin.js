/**
 * Declares the apps that Orvik looks for. Android answers "not installed" for every package
 * and link scheme that is not named in the manifest, and iOS for every such scheme.
 */
const { withAndroidManifest, withInfoPlist } = require('expo/config-plugins');

const VIEW = { 'android:name': 'android.intent.action.VIEW' };

const withQueries = (config, { packages, schemes, androidSchemes }) =>
  withAndroidManifest(config, (result) => {
    const { manifest } = result.modResults;
    const [queries = {}] = manifest.queries ?? [];
    queries.package = [...(queries.package ?? []), ...packages.map((name) => ({ $: { 'android:name': name } }))];
    queries.intent = [
      ...(queries.intent ?? []),
      ...[...schemes, ...androidSchemes].map((scheme) => ({
        action: [{ $: VIEW }],
        data: [{ $: { 'android:scheme': scheme } }],
      })),
    ];
    manifest.queries = [queries];
    return result;
  });

/** An iPhone answers for the first fifty alone. */
const MOST = 50;

const withQuerySchemes = (config, { schemes, iphoneSchemes }) =>
  withInfoPlist(config, (result) => {
    const asked = [...schemes, ...iphoneSchemes];
    if (asked.length > MOST) throw new Error(`An iPhone lets an app ask for ${MOST} schemes, not for ${asked.length}`);
    result.modResults.LSApplicationQueriesSchemes = asked;
    return result;
  });

module.exports = (config, asked) => withQuerySchemes(withQueries(config, asked), asked);
