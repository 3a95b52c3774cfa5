import type { Locator, Page } from 'playwright-core';

/** The newest: screens that lie below can have one of the same name. */
export const button = (page: Page, name: string | RegExp): Locator =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).last();

const PATIENCE_MS = 60_000;

/** The app takes a tap that follows another one at once for a slip: then people tap again. */
export async function tap(
  page: Page,
  name: string | RegExp,
  outcome: Locator,
  press = (target: Locator) => target.click({ timeout: 1000 }),
): Promise<void> {
  const isThere = (timeout: number) =>
    outcome.waitFor({ timeout }).then(
      () => true,
      () => false,
    );
  const start = Date.now();
  // Tapped before it is there, it would cost the time in which nothing comes of it.
  await button(page, name)
    .waitFor({ timeout: 10_000 })
    .catch(() => undefined);
  do {
    if (Date.now() - start > PATIENCE_MS) throw new Error(`Tapped in vain: ${name}, for ${outcome}`);
    await press(button(page, name)).catch(() => undefined);
  } while (!(await isThere(2000)));
}
