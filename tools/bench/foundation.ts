/** How long the foundation keeps a start waiting: its shipped code, loaded by a fresh process each time. */
import { execFileSync } from 'node:child_process';
import * as fs from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { bundle } from './support/bundle';
import { type Measure, medianOf } from './support/measures';

const STARTS = 15;
const GOAL_MS = 50;

/**
 * Takes its time inside the new process, so the start of Node itself is not counted. With `-e`
 * there is no script path, which is why the bundle is the argument at 1.
 */
const LOAD = `
  const startedAt = performance.now();
  require(process.argv[1]);
  const time = performance.now() - startedAt;
  if (!globalThis.openedStores) throw new Error('The foundation opened no store');
  console.log(time);
`;

export async function measure(): Promise<Measure[]> {
  const folder = fs.mkdtempSync(join(tmpdir(), 'orvik-bench-'));
  try {
    const file = join(folder, 'foundation.js');
    await bundle('tools/bench/foundation/entry.ts', file);
    // One process after the other, so that they don't slow each other down. A load that throws
    // ends its process with an error, which `execFileSync` throws on here.
    const times = Array.from({ length: STARTS }, () =>
      Number(execFileSync(process.execPath, ['-e', LOAD, file], { encoding: 'utf8' })),
    );
    return [{ name: 'Load the foundation and open its stores', value: medianOf(times), unit: 'ms', goal: GOAL_MS }];
  } finally {
    fs.rmSync(folder, { recursive: true });
  }
}
