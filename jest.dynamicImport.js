/** Jest runs modules as scripts, where `import()` fails: this has Babel write it as a delayed `require`. */
module.exports = () => ({
  pre(file) {
    file.set('@babel/plugin-proposal-dynamic-import', true);
  },
});
