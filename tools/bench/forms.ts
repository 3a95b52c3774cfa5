/** How long a key takes in a long form: everything that the app does before the letter can be painted. */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { ensureChromium } from '../chromium';
import { bundle } from './support/bundle';
import { type Measure, medianOf } from './support/measures';

const KEYS = 100;
/** One frame of a screen. */
const GOAL_MS = 16;
const FIELD = 'field30';

export async function measure(): Promise<Measure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvik-bench-'));
  const browser = await chromium.launch({ executablePath: ensureChromium() });
  try {
    const file = join(folder, 'forms.js');
    await bundle('tools/bench/forms/entry.tsx', file);
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    const body = '<!doctype html><div id="root"></div>';
    await page.route('**/*', (route) => route.fulfill({ contentType: 'text/html', body }));
    await page.goto('http://form.test/');
    await page.addScriptTag({ content: readFileSync(file, 'utf8') });
    // A field that was left before is checked with every key.
    const field = page.getByLabel(FIELD, { exact: true });
    await field.focus();
    await field.blur();
    const { times, drawn } = await page.evaluate<{ times: number[]; drawn: string[] }>(`typeInto('${FIELD}', ${KEYS})`);
    const slowest = Math.max(...times).toFixed(1);
    return [
      {
        name: 'A key in a form of 60 fields',
        value: medianOf(times),
        unit: 'ms',
        goal: GOAL_MS,
        detail: `up to ${slowest} ms`,
      },
      {
        name: 'Fields drawn for it',
        value: drawn.length,
        unit: 'fields',
        goal: 1,
        detail: drawn.slice(0, 5).join(', '),
      },
    ];
  } finally {
    await browser.close();
    rmSync(folder, { recursive: true });
  }
}
