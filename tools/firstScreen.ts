/**
 * What the browser loads before it can show the first screen, and then the wallet of somebody signed in. More of
 * it makes every start slower.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { BUNDLES, ROOT } from './run';

/** Both a twentieth above what there was when they were last set: growth is noticed, and small changes are not. */
const LIMIT_KB = 3900;
/** What `src/app/later.ts` brings. */
const SIGNED_IN_LIMIT_KB = 3070;

/** Phones get everything in one file and run of it what they use. What only browsers need doesn't belong into it. */
const PHONE_LIMIT_KB = 12_800;
const PHONE_SCRIPT = join('dist-native', 'iphone.js');

/** Not compiled for the phone's engine, which would take three times as long and finds no more faults. */
export const IPHONE_SCRIPT_COMMAND = [
  'expo',
  'export:embed',
  '--platform',
  'ios',
  '--dev',
  'false',
  '--entry-file',
  'index.ts',
  '--bundle-output',
  PHONE_SCRIPT,
] as const;

const sizeOf = (paths: readonly string[]): number =>
  Math.round(paths.reduce((sum, path) => sum + statSync(path).size, 0) / 1024);

/**
 * With a single one beyond Latin-1 a browser keeps the whole script in twice the room, and takes twice as long to take
 * it in at each start. The bundle escapes them in texts, but not in patterns of `String.raw`.
 */
function checkCharacters(paths: readonly string[]): void {
  for (const path of paths) {
    const [found] = /[^\0-\xff].{0,20}/u.exec(readFileSync(path, 'utf8')) ?? [];
    if (found) throw new Error(`${path} has "${found}" unescaped: put it into a text of its own`);
  }
}

/** Answers how much it is, and fails when it is too much. */
export function checkFirstScreen(): string {
  const folder = join(ROOT, BUNDLES);
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, path = '']) => join(folder, path));
  const [first = folder] = scripts;
  const signedIn = readdirSync(dirname(first))
    .filter((name) => /^later-\w+\.js$/.test(name))
    .map((name) => join(dirname(first), name));
  const kilobytes = sizeOf(scripts);
  const signedInKilobytes = sizeOf(signedIn);
  checkCharacters([...scripts, ...signedIn]);
  const measured = `${kilobytes} KB before the first screen, ${signedInKilobytes} KB more before the wallet`;
  if (scripts.length === 0 || signedIn.length === 0 || kilobytes > LIMIT_KB) {
    throw new Error(
      `${measured}, and ${LIMIT_KB} KB are allowed for the first screen. What it doesn't need is loaded through ` +
        'src/app/later.ts; a file named __common holds what several import()s share.',
    );
  }
  if (signedInKilobytes <= SIGNED_IN_LIMIT_KB) return measured;
  throw new Error(
    `${measured}, for which ${SIGNED_IN_LIMIT_KB} KB are allowed. Big libraries that the wallet doesn't need are ` +
      'loaded by an import() where they are used.',
  );
}

export function checkPhoneScript(): string {
  const kilobytes = sizeOf([join(ROOT, PHONE_SCRIPT)]);
  if (kilobytes > PHONE_LIMIT_KB) throw new Error(`${kilobytes} KB, and ${PHONE_LIMIT_KB} KB are allowed`);
  return `${kilobytes} KB`;
}
