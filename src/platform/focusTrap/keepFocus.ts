/**
 * Where the focus goes when what had it is gone. In a browser it falls to the page when its element goes, is hidden,
 * switched off or gives it up; then nothing is read, and the next key begins at the top. Here the element has it again
 * as soon as it can, and as long as it can't, whatever has come up in its place, or else the nearest part of the
 * screen around it. Only the person leaves it nowhere: by a press beside everything, or by the Tab key at the end.
 */
import { focusStops, isStop } from './stops';

interface Place {
  readonly element: HTMLElement;
  /** From inside out. Once the element has gone, it no longer tells where it was. */
  readonly around: readonly HTMLElement[];
}

/** Where the focus was, newest last. */
let trail: readonly Place[] = [];
const TRAIL_LENGTH = 8;
/** The screens in front, newest last. */
let screens: readonly HTMLElement[] = [];
/** Takes the focus for one of those that it covers. */
let standIn: HTMLElement | null = null;
let covered: readonly HTMLElement[] = [];
let arrived: HTMLElement[] = [];
let isWatching = false;
let isDue = false;
let isMoving = false;
/** The person has left everything. */
let isLetGo = false;

function arrive(element: HTMLElement): void {
  const around: HTMLElement[] = [];
  for (let view = element.parentElement; view && view !== document.body; view = view.parentElement) around.push(view);
  trail = [...trail.filter((other) => other.element !== element), { element, around }].slice(-TRAIL_LENGTH);
  isLetGo = false;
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

/** Under a finger a field that has it again would bring back the keyboard that was just put away. */
const isPutAway = (view: HTMLElement): boolean =>
  view.matches('input, textarea') && matchMedia('(pointer: coarse)').matches;

const isNowhere = (): boolean => !isLetGo && document.activeElement === document.body;

const sizeOf = (view: HTMLElement): number => view.offsetWidth * view.offsetHeight;

const findBack = (ground: HTMLElement): HTMLElement | undefined =>
  covered.filter((view) => ground.contains(view) && canFocus(view)).at(-1);

/** A view around a single button, such as a card's face, says no more than the button, and takes no keys. */
function unwrap(view: HTMLElement): HTMLElement {
  const [only, ...others] = Array.from(view.querySelectorAll<HTMLElement>(':scope > *')).filter(canFocus);
  return only && others.length === 0 && !isStop(view) ? unwrap(only) : view;
}

function findAround({ around }: Place, came: readonly HTMLElement[]): HTMLElement | undefined {
  const ground = around.find((view) => canFocus(view) && leadsOn(view));
  if (!ground) return undefined;
  const [largest] = came
    .filter((view) => ground.contains(view) && canFocus(view) && leadsOn(view))
    .sort((one, other) => sizeOf(other) - sizeOf(one));
  const screen = screens.filter((view) => view !== ground && ground.contains(view) && canFocus(view)).at(-1);
  return findBack(ground) ?? screen ?? largest ?? unwrap(ground);
}

/** Nothing as long as the focus is where it should be. */
function findNext(place: Place, came: readonly HTMLElement[]): HTMLElement | undefined {
  const { element } = place;
  if (!canFocus(element)) return findAround(place, came);
  const back = element === standIn ? findBack(element) : undefined;
  if (back || !isNowhere()) return back;
  return isPutAway(element) ? findAround(place, came) : element;
}

function settle(): void {
  isDue = false;
  const came = arrived;
  arrived = [];
  const place = trail.at(-1);
  if (!place || !(isNowhere() || document.activeElement === place.element)) return;
  const { element } = place;
  const isLost = !canFocus(element);
  const next = findNext(place, came);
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
  const element = trail.at(-1)?.element;
  if (!element || (isThere(element) && !isNowhere() && (element !== standIn || covered.length === 0))) return;
  for (const { addedNodes } of changes) {
    for (const node of addedNodes) if (node instanceof HTMLElement) arrived.push(node);
  }
  settleSoon();
}

/** From the first screen or dialog on. */
export function keepFocus(): void {
  if (isWatching) return;
  isWatching = true;
  const { activeElement } = document;
  if (activeElement instanceof HTMLElement && activeElement !== document.body) arrive(activeElement);
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLElement) arrive(target);
  });
  // The browser moves the focus right after these events. What goes by the press itself does so later.
  const followPerson = (event: Event) => {
    isMoving =
      event.type === 'mousedown' || (event instanceof KeyboardEvent && event.type === 'keydown' && event.key === 'Tab');
  };
  for (const type of ['mousedown', 'mouseup', 'keydown', 'keyup']) {
    document.addEventListener(type, followPerson, { capture: true });
  }
  document.addEventListener('focusout', ({ relatedTarget }) => {
    if (relatedTarget) return;
    isLetGo = isMoving;
    settleSoon();
  });
  // Browsers tell nobody that a page in a frame has got it.
  window.addEventListener('blur', () => {
    const { activeElement } = document;
    if (activeElement?.tagName === 'IFRAME') activeElement.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
  });
  const attributeFilter = ['inert', 'disabled'];
  new MutationObserver(follow).observe(document.body, { childList: true, subtree: true, attributeFilter });
}

/** For a screen: whatever lay over it and had the focus leaves it to the screen. */
export function standInFront(screen: HTMLElement): () => void {
  screens = [...screens, screen];
  return () => {
    screens = screens.filter((other) => other !== screen);
  };
}

/** For a view that comes over the element that has the focus. Gives it back, or to whatever is there by then. */
export function borrowFocus(view: HTMLElement): () => void {
  // A field in the view can have taken it already.
  const from = isLetGo ? undefined : trail.filter(({ element }) => !view.contains(element)).at(-1);
  return () => {
    if (!from) return;
    if (from.element.isConnected) from.element.focus({ preventScroll: true });
    if (document.activeElement === from.element) return;
    trail = [...trail.filter((place) => place !== from), from];
    settleSoon();
  };
}
