/**
 * Makes one script of the signed-in mode for plain Node, which starts in a second: the soak kills its phones often.
 * As in the app's own bundle, an area's screens are loaded when they are first shown, here never.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { transformSync } from '@babel/core';
import { build, stop } from 'esbuild';

const ROOT = join(__dirname, '../..');
const AREAS = /\/src\/(app\/later|app\/party\/areas\/\w+|payments\/paymentSheet|payments\/recovery\/\w+)\.ts$/;
const NOT_NEEDED = ['.m4a', '.mp3', '.wav', '.ttf', '.webp', '.txt'];

function withLateImports(path: string): string {
  const presets = [[require.resolve('babel-preset-expo'), { lazyImports: () => true }]];
  const options = { filename: path, configFile: false, babelrc: false, presets } as const;
  return transformSync(readFileSync(path, 'utf8'), { ...options, caller: { name: 'metro' } })?.code ?? '';
}

/**
 * Runs the bundle with the machine code that an earlier phone has kept (`keepCode`): else most of a start is compiling.
 * The bundle is plain ASCII, which is read fastest in this way.
 */
const starter = (bundle: string): string => `
const { existsSync, readFileSync, renameSync, writeFileSync } = require('node:fs');
const [file, kept] = ${JSON.stringify([bundle, `${bundle}.code`])};
const source = require('node:module').wrap(readFileSync(file, 'latin1'));
const cachedData = existsSync(kept) ? readFileSync(kept) : undefined;
const script = new (require('node:vm').Script)(source, { filename: file, cachedData });
globalThis.keepCode = () => {
  if (existsSync(kept)) return;
  writeFileSync(kept + process.pid, script.createCachedData());
  renameSync(kept + process.pid, kept);
};
script.runInThisContext()(exports, require, module, file, __dirname);
`;

/** Into a folder of its own. Answers what a phone's process runs. */
export async function bundlePhone(folder: string): Promise<string> {
  const [bundle, start] = [join(folder, 'phone.js'), join(folder, 'start.js')];
  await build({
    absWorkingDir: ROOT,
    entryPoints: ['tools/soak/phone.ts'],
    outfile: bundle,
    bundle: true,
    platform: 'node',
    tsconfig: 'tools/tsconfig.json',
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.jsx', '.js', '.mjs', '.json'],
    loader: {
      '.js': 'jsx',
      '.png': 'dataurl',
      '.wasm': 'file',
      ...Object.fromEntries(NOT_NEEDED.map((kind) => [kind, 'empty' as const])),
    },
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"' },
    jsx: 'automatic',
    logLevel: 'error',
    plugins: [
      {
        name: 'late imports',
        setup: ({ onLoad }) => onLoad({ filter: AREAS }, ({ path }) => ({ contents: withLateImports(path) })),
      },
    ],
  });
  // Its process would stay, with half a gigabyte.
  await stop();
  writeFileSync(start, starter(bundle));
  return start;
}
