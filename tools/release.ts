/**
 * The developers' dashboard shows tokens and opens encrypted stores: a released app must not have its code.
 *
 * There is one door to it (see the dependency rule `one-door-to-debug`). Bundled as for a release, the door must
 * lead nowhere; the bundles for journeys, which have the dashboard, prove that its mark would be found.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { BUNDLES, ROOT } from './run';

const MARK = 'debug-dashboard';
const RELEASED_DOOR = join(BUNDLES, 'released-door.js');

export const RELEASED_DOOR_COMMAND = [
  'expo',
  'export:embed',
  '--platform',
  'android',
  '--dev',
  'false',
  '--entry-file',
  'src/app/party/areas/debug.ts',
  '--bundle-output',
  RELEASED_DOOR,
] as const;

const hasMark = (path: string): boolean => readFileSync(join(ROOT, path), 'utf8').includes(MARK);

export function checkRelease(): string {
  if (hasMark(RELEASED_DOOR)) throw new Error('A released app would have the dashboard of src/debug');
  const scripts = readdirSync(join(ROOT, BUNDLES), { recursive: true, encoding: 'utf8' }).filter((name) =>
    /_expo.*web.*\.js$/.test(name),
  );
  if (!scripts.some((name) => hasMark(join(BUNDLES, name)))) throw new Error(`No bundle has the mark "${MARK}"`);
  return 'while the bundles for journeys have it';
}
