/** What the browser loads before it can show the first screen. More of it makes every start slower. */
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { BUNDLES, ROOT } from './run';

/** A fifth above what there was when it was last set, so that growth is noticed and small changes are not. */
const LIMIT_KB = 4380;

/** Answers how much it is, and fails when it is too much. */
export function checkFirstScreen(): string {
  const folder = join(ROOT, BUNDLES);
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, path = '']) => join(folder, path));
  const kilobytes = Math.round(scripts.reduce((sum, path) => sum + statSync(path).size, 0) / 1024);
  const measured = `${kilobytes} KB before the first screen`;
  if (scripts.length > 0 && kilobytes <= LIMIT_KB) return measured;
  throw new Error(
    `${measured}, and ${LIMIT_KB} KB are allowed. What no first screen needs is loaded through src/app/later.ts; ` +
      'a file named __common holds what several import()s share.',
  );
}
