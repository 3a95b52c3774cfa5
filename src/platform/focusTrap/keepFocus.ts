/**
 * In a browser the focus falls to the page when the element that has it goes, is hidden or switched off. Here whatever
 * has come up in its place takes it, and when that goes in turn, the element has it again.
 */
import { focusStops, isStop } from './stops';

interface Place {
  readonly element: HTMLElement;
  /** From inside out. Once the element has gone, it no longer tells where it was. */
  readonly around: readonly HTMLElement[];
}

let place: Place | null = null;
/** Takes the focus for one of those that it covers. */
let standIn: HTMLElement | null = null;
let covered: readonly HTMLElement[] = [];
let arrived: HTMLElement[] = [];
let isWatching = false;
let isDue = false;

function placeOf(element: HTMLElement): Place {
  const around: HTMLElement[] = [];
  for (let view = element.parentElement; view && view !== document.body; view = view.parentElement) around.push(view);
  return { element, around };
}

const isThere = (view: HTMLElement): boolean =>
  view.isConnected && !view.matches(':disabled') && view.closest('[inert]') === null;
const canFocus = (view: HTMLElement): boolean => isThere(view) && view.checkVisibility();
const leadsOn = (view: HTMLElement): boolean => isStop(view) || focusStops(view).length > 0;

/** The view itself: a screen reader begins with it, and the keyboard with the first thing in it. */
function focusView(view: HTMLElement): void {
  if (view.tabIndex < 0) {
    view.tabIndex = -1;
    view.style.outline = 'none';
  }
  view.focus({ preventScroll: true });
}

/**
 * The element that had the focus in a view has it again; the view itself, as long as that can't take it: a button is
 * switched off by its own press until what has come of that is over.
 */
export function focusWithin(view: HTMLElement, element: HTMLElement | null): void {
  const isWaiting = element?.isConnected === true;
  if (isWaiting) element.focus({ preventScroll: true });
  if (isWaiting && document.activeElement === element) return;
  focusView(view);
  if (!isWaiting) return;
  covered = [...covered, element];
  standIn = view;
}

const sizeOf = (view: HTMLElement): number => view.offsetWidth * view.offsetHeight;

const findBack = (ground: HTMLElement): HTMLElement | undefined =>
  covered.filter((view) => ground.contains(view) && canFocus(view)).at(-1);

function findNext({ around }: Place, came: readonly HTMLElement[]): HTMLElement | undefined {
  const ground = around.find((view) => canFocus(view) && leadsOn(view));
  if (!ground) return undefined;
  const [largest] = came
    .filter((view) => ground.contains(view) && canFocus(view) && leadsOn(view))
    .sort((one, other) => sizeOf(other) - sizeOf(one));
  return findBack(ground) ?? largest ?? ground;
}

function settle(): void {
  isDue = false;
  const came = arrived;
  arrived = [];
  const { activeElement } = document;
  if (!place || (activeElement !== document.body && activeElement !== place.element)) return;
  const { element } = place;
  const isLost = !canFocus(element);
  const next = isLost ? findNext(place, came) : element === standIn ? findBack(element) : undefined;
  if (!next) return;
  const isBack = covered.includes(next);
  covered = covered.filter((view) => view.isConnected && view !== next);
  if (isLost && element.isConnected && element !== standIn) covered = [...covered, element];
  standIn = isBack ? null : next;
  focusView(next);
}

/** Not before dialogs and screens have taken what is theirs. */
function settleSoon(): void {
  if (isDue) return;
  isDue = true;
  requestAnimationFrame(() => requestAnimationFrame(settle));
}

function follow(changes: readonly MutationRecord[]): void {
  if (!place || (isThere(place.element) && (place.element !== standIn || covered.length === 0))) return;
  for (const { addedNodes } of changes) {
    for (const node of addedNodes) if (node instanceof HTMLElement) arrived.push(node);
  }
  settleSoon();
}

/** From the first screen or dialog on. */
export function keepFocus(): void {
  if (isWatching) return;
  isWatching = true;
  if (document.activeElement instanceof HTMLElement) place = placeOf(document.activeElement);
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLElement) place = placeOf(target);
  });
  // Browsers tell nobody that a page in a frame has got it.
  window.addEventListener('blur', () => {
    const { activeElement } = document;
    if (activeElement?.tagName === 'IFRAME') activeElement.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
  });
  const attributeFilter = ['inert', 'disabled'];
  new MutationObserver(follow).observe(document.body, { childList: true, subtree: true, attributeFilter });
}

/** For what comes over the element that has the focus. Gives it back, or to whatever is there by then. */
export function borrowFocus(): () => void {
  // A button can be switched off by its own press, and has lost the focus then.
  const from = place && (place.element === document.activeElement || !canFocus(place.element)) ? place : null;
  return () => {
    if (!from) return;
    if (from.element.isConnected) from.element.focus({ preventScroll: true });
    if (document.activeElement === from.element) return;
    place = from;
    settleSoon();
  };
}
