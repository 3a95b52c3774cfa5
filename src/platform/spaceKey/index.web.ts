import { inBrowser } from '../host';

/** Browsers press buttons and their own fields by the space bar, and by no other role. */
const CHOICES = ['radio', 'checkbox', 'switch', 'tab', 'option', 'menuitem', 'menuitemradio', 'menuitemcheckbox'];
const SELECTOR = CHOICES.map((role) => `[role="${role}"]:not(button, input)`).join();

/** For all controls of the app at once, from its start on: the space bar chooses what has the focus. */
export function chooseBySpace(): void {
  if (!inBrowser) return;
  document.addEventListener('keydown', (event) => {
    const { key, target, repeat, defaultPrevented } = event;
    if (key !== ' ' || defaultPrevented || !(target instanceof HTMLElement) || !target.matches(SELECTOR)) return;
    // The page would scroll.
    event.preventDefault();
    if (!repeat) target.click();
  });
}
