/** Runs the programs that the development commands are made of, and ends them with us. */
import { type ChildProcess, spawn } from 'node:child_process';
import { join } from 'node:path';

export const ROOT = join(__dirname, '..');

/** Builds what the first start of the app lays in place of its database. */
export const SEED_COMMAND = ['tsx', '--tsconfig', 'tools/tsconfig.json', 'tools/seed/build.ts'] as const;

/** Where the bundles lie that journeys and benchmarks run in. */
export const BUNDLES = 'dist-web';

/** Not where a running `npm start` has its own seed, whose links lead elsewhere. */
export const TEST_SEED_COMMAND = [...SEED_COMMAND, `${BUNDLES}/orvik-seed.realmgz`] as const;

/** Journeys lead this name to the backend of their own, whatever port it got. */
export const TEST_BUILD = {
  EXPO_PUBLIC_API_HOST: 'http://api.orvik.test',
  EXPO_PUBLIC_INSTALLATION_KEY: 'tests',
  // On the codes of the invented world.
  EXPO_PUBLIC_OWN_CODE_KEY: 'local',
  EXPO_PUBLIC_ENV: 'test',
  // Journeys hold a tag to it, tap a push, or take its network away.
  EXPO_PUBLIC_PLAYED_PHONE: 'yes',
};

const children = new Set<ChildProcess>();

interface Program {
  /** A program of node_modules/.bin, then its arguments. */
  command: readonly [string, ...string[]];
  env?: Record<string, string>;
  onOutput: (text: string) => void;
}

/** Starts a program without a terminal; `ended` answers its exit code, 1 when a signal ended it. */
export function start({ command, env, onOutput }: Program): { ended: Promise<number> } {
  const [name, ...args] = command;
  const child = spawn(join(ROOT, 'node_modules', '.bin', name), args, {
    cwd: ROOT,
    env: { ...process.env, ...env },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  children.add(child);
  for (const stream of [child.stdout, child.stderr]) stream.setEncoding('utf8').on('data', onOutput);
  const ended = new Promise<number>((resolve, reject) => {
    child.once('error', reject);
    child.once('close', (code) => {
      children.delete(child);
      resolve(code ?? 1);
    });
  });
  return { ended };
}

/** Ends what is still running when this process is told to end. */
export function endChildrenWithUs(): void {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.once(signal, () => {
      for (const child of children) child.kill('SIGTERM');
      process.exit(signal === 'SIGINT' ? 0 : 1);
    });
  }
}
