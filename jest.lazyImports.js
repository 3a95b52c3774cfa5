/** Imports run when something of them is first used, as in the bundle. */
module.exports = () => ({ presets: [['babel-preset-expo', { lazyImports: () => true }]] });
