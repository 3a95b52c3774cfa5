/**
 * Development in one command: the stand-in backend and the app in the browser, one address
 * to open when both answer, and nothing left running after Ctrl-C.
 */
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { startBackend } from './backend/server';
import { mobileOf } from './backend/world/people';
import { layGround, ON_GROUND, writeOnGround } from './ground';
import { freePort } from './ports';
import { endChildrenWithUs, ROOT, SEED_COMMAND, start } from './run';

const BACKEND_PORT = 4600;
const APP_PORT = 8081;

async function claimPort(wanted: number, what: string): Promise<number> {
  const port = await freePort(wanted);
  if (port !== wanted) console.log(`Port ${wanted} is in use: ${what} takes ${port}`);
  return port;
}

/** Waits for the page and answers its script, or null when that can't be built. */
async function readScript(address: string): Promise<string | null> {
  for (;;) {
    try {
      const page = await (await fetch(address)).text();
      const script = /<script src="([^"]+)"/.exec(page)?.[1];
      if (script) {
        const bundle = await fetch(new URL(script.replaceAll('&amp;', '&'), address));
        const text = await bundle.text();
        return bundle.ok ? text : null;
      }
    } catch {
      // Not listening yet.
    }
    await wait(250);
  }
}

/** The signed-in mode, and libraries that are loaded where they are used. */
const LATE_PART = /"(\/(?:src\/app\/later|node_modules\/[^"?]+)\.bundle\?[^"]+)"/g;

/**
 * What the app loads late is built when it is first asked for, and a card would wait for its code meanwhile. One
 * part after the other: what the browser itself asks for must not stand in a long queue.
 */
async function buildAhead(address: string, script: string, known = new Set<string>()): Promise<void> {
  for (const [, path = ''] of script.matchAll(LATE_PART)) {
    if (known.has(path)) continue;
    known.add(path);
    const part = await fetch(new URL(path, address));
    const text = await part.text();
    if (part.ok) await buildAhead(address, text, known);
  }
}

async function main(): Promise<void> {
  endChildrenWithUs();
  const mobile = formatMobileNumberAdvanced(mobileOf('mira'), true);
  const lead = `Sign in with ${mobile}`;
  writeOnGround({ text: `${lead}\nThe one-time code appears here` });
  const backend = await startBackend({
    port: await claimPort(BACKEND_PORT, 'the backend'),
    file: join(ROOT, '.data/backend.json'),
    onCode: (asker, code) => {
      console.log(`\n  One-time code for ${asker}: ${code}\n`);
      const whose = asker.includes('@') ? asker : formatMobileNumberAdvanced(asker, true);
      writeOnGround({ text: `${lead}\nOne-time code for ${whose}`, code });
    },
  });
  console.log('Building the app …');
  let quiet = true;
  let held = '';
  const onOutput = (text: string) => {
    // A debugger for phones that it offers to download; nobody here waits for it.
    if (text.includes('React Native DevTools')) return;
    if (quiet) held += text;
    else process.stdout.write(text);
  };
  const env = { EXPO_PUBLIC_API_HOST: backend.url, EXPO_PUBLIC_ENV: 'dev', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };
  if ((await start({ command: SEED_COMMAND, env, onOutput }).ended) !== 0) {
    console.log(`${held}\nThe app starts without records of its own; the reason stands above.`);
  }
  held = '';
  layGround();
  // Picked last: the bundler takes it at once, before another process can.
  const port = await claimPort(APP_PORT, 'the app');
  const address = `http://localhost:${port}`;
  const app = start({
    command: ['expo', 'start', '--port', String(port), '--localhost'],
    env: { ...env, ...ON_GROUND },
    onOutput,
  });
  void app.ended.then(() => {
    console.error(`${held}\nThe app's server has stopped`);
    process.exit(1);
  });
  const script = await readScript(address);
  if (script === null) console.log(`${held}\nThe app does not build yet; the reason stands above.`);
  quiet = false;
  held = '';
  console.log(`
  Orvik          ${address}
  Sign in with   ${mobile}
  One-time code  appears here

  Ctrl-C ends both.
`);
  // A part that can't be built says why when the app asks for it.
  if (script) await buildAhead(address, script).catch(() => undefined);
}

main().catch((cause: Error) => {
  console.error(cause.message);
  process.exit(1);
});
