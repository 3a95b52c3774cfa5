module.exports = (api) => {
  const isForBrowsers = api.caller((caller) => caller?.platform === 'web');
  if (!isForBrowsers) return { presets: ['babel-preset-expo'] };
  // Phones hand functions to their UI thread as texts. Browsers have one thread, and a tenth of the script was such texts.
  return {
    presets: [['babel-preset-expo', { worklets: false, reanimated: false }]],
    plugins: [['react-native-worklets/plugin', { omitNativeOnlyData: true }]],
  };
};
