/**
 * Journeys load the backend and a few of the app's modules, which need no more than their types taken off:
 * with Babel, eight workers that all begin with an empty cache spend ten seconds on it.
 */
const { createHash } = require('node:crypto');
const { extname } = require('node:path');
const { transformSync, version } = require('esbuild');

const options = (filename) => ({
  sourcefile: filename,
  loader: extname(filename).replace(/^\.[cm]?/, ''),
  format: 'cjs',
  target: 'node20',
  jsx: 'automatic',
  sourcemap: 'inline',
  // Jest runs modules as scripts, where `import()` fails.
  supported: { 'dynamic-import': false },
});

module.exports = {
  getCacheKey: (source, filename) =>
    createHash('sha1')
      .update(`${version} ${JSON.stringify(options(filename))} ${source}`)
      .digest('hex'),
  process: (source, filename) => ({ code: transformSync(source, options(filename)).code }),
};
