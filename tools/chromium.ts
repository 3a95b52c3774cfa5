/**
 * The browser that journeys run in: the machine's own Chromium, since the test library
 * brings none. ORVIK_CHROMIUM names one elsewhere.
 *
 * The one without windows is preferred: the whole one draws a toolbar for each new phone that
 * nobody sees, which costs journeys a fifth of their time.
 */
import { execFileSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const WITHOUT_WINDOWS = 'chromium-headless-shell';
const NAMES = [WITHOUT_WINDOWS, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

function onPath(names: readonly string[]): string | undefined {
  const folders: string[] = (process.env.PATH ?? '').split(delimiter).filter(Boolean);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isExecutable);
}

export function findChromium(): string | undefined {
  return process.env.ORVIK_CHROMIUM || onPath(NAMES);
}

function install(): void {
  console.log('No Chromium without windows on this machine: installing it with apt-get');
  const apt = (...args: string[]) =>
    execFileSync('apt-get', ['-o', 'Acquire::http::Timeout=20', ...args], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
  apt('update');
  apt('install', '--yes', '--no-install-recommends', WITHOUT_WINDOWS);
}

/** Finds Chromium, installing it where this process may; throws one line that says what to do. */
export function ensureChromium(): string {
  const isChosen = process.env.ORVIK_CHROMIUM || onPath([WITHOUT_WINDOWS]);
  if (!isChosen && process.getuid?.() === 0 && onPath(['apt-get'])) {
    try {
      install();
    } catch (cause) {
      // One with windows does as well.
      if (!findChromium()) throw cause;
    }
  }
  const found = findChromium();
  if (found) return found;
  throw new Error(
    `No Chromium found: install the package "${WITHOUT_WINDOWS}", or set ORVIK_CHROMIUM to a browser's path`,
  );
}
