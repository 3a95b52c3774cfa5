/** The bundle that journeys run in, opened as somebody's own phone: what a profile holds stays for its next start. */
import { type BrowserContext, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { PHONE } from '../../../e2e/support/journey';
import type { Backend } from '../../backend/server';
import { ensureChromium } from '../../chromium';
import { BUNDLES, start, TEST_BUILD, TEST_SEED_COMMAND } from '../../run';

export async function exportBundle(): Promise<void> {
  const commands = [['expo', 'export', '-p', 'web', '--output-dir', BUNDLES], TEST_SEED_COMMAND] as const;
  for (const command of commands) {
    let output = '';
    const onOutput = (text: string) => {
      output += text;
    };
    if ((await start({ command, env: TEST_BUILD, onOutput }).ended) !== 0) throw new Error(output);
  }
}

export async function openProfile(
  profile: string,
  backend: Backend,
  options: BrowserContextOptions = {},
): Promise<BrowserContext> {
  const context = await chromium.launchPersistentContext(profile, {
    ...PHONE,
    ...options,
    executablePath: ensureChromium(),
    args: [`--host-resolver-rules=MAP api.orvik.test 127.0.0.1:${new URL(backend.url).port}`],
  });
  // It begins with an empty tab. A page that comes to lie behind one is drawn once a second.
  const [empty] = context.pages();
  context.once('page', () => void empty?.close());
  return context;
}

/**
 * A number that the page logs behind `name`, once `act` has led to it. To ask the page for it would have the page run
 * the test library's own script in the middle of what is measured.
 */
export async function hearNumber(page: Page, name: string, act: () => Promise<unknown>): Promise<number> {
  const [message] = await Promise.all([page.waitForEvent('console', (entry) => entry.text().startsWith(name)), act()]);
  return Number(message.text().slice(name.length));
}
