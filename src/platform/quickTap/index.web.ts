import { inBrowser } from '../host';

/** A finger is never quite still. */
const STILL_WITHIN_PX = 8;
/** A longer touch may be a long press, which the browser tells apart. */
const SHORT_MS = 300;
/** A finger that stops a list on its way presses nothing. */
const AT_REST_MS = 200;

const OTHER_CONTROLS = 'a, input, select, textarea, label, [contenteditable]';
const CONTROLS = `button, [role="button"], ${OTHER_CONTROLS}`;
const UNFIT = `${OTHER_CONTROLS}, :disabled, [aria-disabled="true"]`;

/** Whether a browser would click a button there, and nothing else would come of that. */
function isInButton(touched: Element): boolean {
  const control = touched.closest(CONTROLS);
  // A tap beside a field ends the writing, which the browser sees to.
  const isWriting = document.activeElement?.matches(OTHER_CONTROLS);
  return control !== null && !control.matches(UNFIT) && touched.isConnected && !isWriting;
}

/**
 * Clicks buttons as soon as the finger leaves them. A browser first plays a whole mouse that comes, presses and leaves,
 * and on a slow phone people wait for that longer than for what the app does.
 */
export function clickAtTouchEnd(): void {
  if (!inBrowser) return;
  let scrolledAt = Number.NEGATIVE_INFINITY;
  let start: { readonly x: number; readonly y: number; readonly time: number } | null = null;
  const passive = { capture: true, passive: true };
  document.addEventListener('scroll', ({ timeStamp }) => (scrolledAt = timeStamp), passive);
  document.addEventListener(
    'touchstart',
    ({ touches, timeStamp }) => {
      const [finger] = touches;
      const isTap = finger && touches.length === 1 && timeStamp - scrolledAt > AT_REST_MS;
      start = isTap ? { x: finger.clientX, y: finger.clientY, time: timeStamp } : null;
    },
    passive,
  );
  // The last to hear it: everybody else has to know by then that the finger has left.
  window.addEventListener('touchend', (event) => {
    const [finger] = event.changedTouches;
    const { target } = event;
    if (!finger || !event.cancelable || event.defaultPrevented || !(target instanceof Element)) return;
    // A long press has opened a menu over it, say. The browser would click the menu, which now lies under the finger.
    if (target.closest('[inert]')) return event.preventDefault();
    if (!start) return;
    const { clientX, clientY, screenX, screenY } = finger;
    const isStill = Math.hypot(clientX - start.x, clientY - start.y) <= STILL_WITHIN_PX;
    const isShort = event.timeStamp - start.time <= SHORT_MS;
    if (!isStill || !isShort || !isInButton(target)) return;
    // No mouse follows, and no second click.
    event.preventDefault();
    const place = { clientX, clientY, screenX, screenY };
    // Counted as one click: keys and screen readers click without a count.
    const click = new MouseEvent('click', {
      bubbles: true,
      cancelable: true,
      composed: true,
      view: window,
      detail: 1,
      ...place,
    });
    target.dispatchEvent(click);
  });
}
