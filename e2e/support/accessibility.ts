/** Looks at a screen as people do who listen to it, who use keys, or whose eyes are weak. */
import axe, { type AxeResults } from 'axe-core';
import type { Page } from 'playwright-core';

const GRAVE: ReadonlySet<unknown> = new Set(['serious', 'critical']);
/** A screen that fades in is hard to read for a moment. */
const LOOKS = 10;
const PAUSE_MS = 300;

async function findGraveFaults(page: Page, more: readonly string[]): Promise<string[]> {
  if (!(await page.evaluate('"axe" in window'))) await page.evaluate(axe.source);
  const rules = Object.fromEntries(more.map((rule) => [rule, { enabled: true }]));
  const options = JSON.stringify({ resultTypes: ['violations'], rules });
  const { violations } = await page.evaluate<AxeResults>(`axe.run(${options})`);
  return violations
    .filter(({ impact }) => GRAVE.has(impact))
    .flatMap(({ id, nodes }) => nodes.map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`));
}

/** Axe takes this app's layers for a dialog, and then looks for none of these. */
async function findHiddenStops(page: Page): Promise<string[]> {
  const stops = await page.evaluate(() => {
    return Array.from(document.querySelectorAll<HTMLElement>('[aria-hidden="true"], [aria-hidden="true"] *'))
      .filter((stop) => stop.tabIndex >= 0 && !stop.matches(':disabled') && !stop.closest('[inert]'))
      .filter((stop) => stop.checkVisibility({ visibilityProperty: true }))
      .map(({ outerHTML }) => outerHTML);
  });
  return stops.map((html) => `the focus reaches what is hidden: ${html}`);
}

/** Browsers press few roles by the space bar. A copy of the control tells without choosing anything. */
async function findDeafChoices(page: Page): Promise<string[]> {
  const deaf = await page.evaluate(() => {
    const roles = ['checkbox', 'menuitem', 'menuitemcheckbox', 'menuitemradio', 'option', 'radio', 'switch', 'tab'];
    const choices = document.querySelectorAll<HTMLElement>(
      roles.map((role) => `[role="${role}"][tabindex="0"]`).join(),
    );
    return Array.from(choices)
      .filter((choice) => {
        const copy = choice.cloneNode();
        let isPressed = false;
        copy.addEventListener('click', (event) => {
          isPressed = true;
          event.stopPropagation();
          // Tabs are links.
          event.preventDefault();
        });
        document.body.append(copy);
        copy.dispatchEvent(new KeyboardEvent('keydown', { key: ' ', bubbles: true, cancelable: true }));
        copy.parentNode?.removeChild(copy);
        return !isPressed;
      })
      .map(({ outerHTML }) => outerHTML);
  });
  return deaf.map((html) => `the space bar doesn't choose it: ${html}`);
}

/** What takes the focus when it comes up is read by its name. */
async function findNamelessScreens(page: Page): Promise<string[]> {
  const nameless = await page.evaluate(() =>
    Array.from(document.querySelectorAll('[role="group"][tabindex="-1"], [role="dialog"][tabindex="-1"]'))
      .filter((screen) => !screen.closest('[inert], [aria-hidden="true"]') && screen.checkVisibility())
      .filter((screen) => !screen.ariaLabel?.trim())
      .map(({ textContent }) => textContent?.slice(0, 100)),
  );
  return nameless.map((text) => `nothing says what this screen is: ${text}`);
}

/** The page's title is the first that is read, and all that a browser's tab shows. A start that fails has no screen yet. */
const findUntitledPage = async (page: Page): Promise<string[]> =>
  (await page.title()) === 'Orvik' && (await page.locator('[role="group"][tabindex="-1"]').count()) > 0
    ? ['the page has no title of its own']
    : [];

/** Whoever uses keys or listens would begin anew at the top of the page. */
async function findLostFocus(page: Page): Promise<string[]> {
  const isLost = await page.evaluate(
    () => document.activeElement === document.body && document.querySelector('[role="group"][tabindex="-1"]') !== null,
  );
  return isLost ? ['the focus is nowhere'] : [];
}

/** Buttons with words. Keys have other ways to do what a backdrop is for, or the sign in a field that clears it. */
async function findUnreachable(page: Page): Promise<string[]> {
  const buttons = await page.evaluate(() =>
    Array.from(document.querySelectorAll<HTMLElement>('button[tabindex="-1"]:not(:disabled)'))
      .filter((one) => one.ariaLabel && one.ariaLabel === one.textContent)
      .filter((one) => !one.closest('[inert], [aria-hidden="true"]') && one.checkVisibility())
      .map(({ outerHTML }) => outerHTML),
  );
  return buttons.map((html) => `no key leads to it: ${html}`);
}

/** Where people choose how many, the sum changes while they are elsewhere on the screen. */
async function findSilentSums(page: Page): Promise<string[]> {
  const silent = await page.evaluate(() => {
    const isThere = (part: Element) =>
      !part.closest('[inert], [aria-hidden="true"]') && part.checkVisibility({ visibilityProperty: true });
    if (!Array.from(document.querySelectorAll('button[aria-label^="One more "]')).some(isThere)) return [];
    const totals = Array.from(document.querySelectorAll('div, span')).filter(
      ({ children, textContent }) => children.length === 0 && textContent === 'Total',
    );
    // "Add · S$5.40"
    const submits = Array.from(document.querySelectorAll('button')).filter(({ ariaLabel }) =>
      / · \D*\d+\.\d\d$/.test(ariaLabel ?? ''),
    );
    return [...totals, ...submits]
      .filter((sum) => isThere(sum) && !sum.closest('[aria-live], [role="status"]'))
      .map(({ outerHTML }) => outerHTML);
  });
  return silent.map((html) => `nobody hears when this sum changes: ${html}`);
}

const findFaults = async (page: Page, more: readonly string[]): Promise<string[]> => [
  ...(await findGraveFaults(page, more)),
  ...(await findHiddenStops(page)),
  ...(await findDeafChoices(page)),
  ...(await findNamelessScreens(page)),
  ...(await findUntitledPage(page)),
  ...(await findLostFocus(page)),
  ...(await findUnreachable(page)),
  ...(await findSilentSums(page)),
];

/**
 * Fails when somebody could not use the screen. Every journey calls it on every screen that it passes; `more` are
 * rules that axe leaves out by itself.
 */
export async function checkAccessibility(page: Page, more: readonly string[] = []): Promise<void> {
  let faults = await findFaults(page, more);
  for (let look = 1; faults.length > 0 && look < LOOKS; look += 1) {
    await page.waitForTimeout(PAUSE_MS);
    faults = await findFaults(page, more);
  }
  expect(faults).toEqual([]);
}
