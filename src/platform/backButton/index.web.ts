import { inBrowser } from '../host';
import type { BackButton } from './types';

type Listener = () => boolean;

/** Newest first. */
let listeners: readonly { ask: Listener }[] = [];

/** True when a listener has handled the press. */
const press = (): boolean => listeners.some(({ ask }) => ask());

function hear(event: KeyboardEvent): void {
  // While a text is being composed, Escape only drops what was not taken over yet.
  if (event.key === 'Escape' && !event.isComposing && press()) event.preventDefault();
}

/** One step that the browser's own back button can take without leaving the page. */
const STEP = 'app';

function layStep(): void {
  if (history.state !== STEP) history.pushState(STEP, '');
}

/** A window of the system keeps the app's listeners from the press: it closes by itself, here as if by Escape. */
function pressOver(): boolean {
  const isHandled = press();
  // From an element, as a real key: who listens on the document asks where it was pressed.
  if (inBrowser) document.body.dispatchEvent(new KeyboardEvent('keyup', { key: 'Escape', bubbles: true }));
  return isHandled;
}

function hearStep(): void {
  if (pressOver()) layStep();
  else history.back();
}

if (inBrowser) {
  // On its way down, because text fields keep their keys to themselves.
  window.addEventListener('keydown', hear, { capture: true });
  window.addEventListener('popstate', hearStep);
  layStep();
  // In a tab with nothing before the app, people have taken the step and are still here.
  window.addEventListener('click', layStep, { capture: true });
}

export const backButton: BackButton = {
  watch: (listener) => {
    const entry = { ask: listener };
    listeners = [entry, ...listeners];
    return () => {
      listeners = listeners.filter((other) => other !== entry);
    };
  },
};

export const backButtonControls = { pressBack: pressOver };
