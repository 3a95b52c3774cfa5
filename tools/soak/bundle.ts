/**
 * Makes one script of the signed-in mode for plain Node, which starts in a second: the soak kills its phones often.
 * As in the app's own bundle, an area's screens are loaded when they are first shown, here never.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { transformSync } from '@babel/core';
import { build } from 'esbuild';

const ROOT = join(__dirname, '../..');
const AREAS = /\/src\/(app\/party\/areas\/\w+|payments\/paymentSheet|payments\/recovery\/\w+)\.ts$/;
const NOT_NEEDED = ['.m4a', '.mp3', '.wav', '.ttf', '.webp', '.txt'];

function withLateImports(path: string): string {
  const presets = [[require.resolve('babel-preset-expo'), { lazyImports: () => true }]];
  const options = { filename: path, configFile: false, babelrc: false, presets } as const;
  return transformSync(readFileSync(path, 'utf8'), { ...options, caller: { name: 'metro' } })?.code ?? '';
}

export async function bundlePhone(outfile: string): Promise<void> {
  await build({
    absWorkingDir: ROOT,
    entryPoints: ['tools/soak/phone.ts'],
    outfile,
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
}
