import { type RefObject, useEffect, useRef, useState } from 'react';
import { inBrowser } from '../host';
import { borrowFocus, focusWithin, keepFocus, standInFront } from './keepFocus';
import { focusStops } from './stops';
import type { UseFocusAgain, UseFocusReturn, UseFocusTrap, UseScreenFocus } from './types';

const APP = 'Orvik';

/** The areas that hold the focus, newest last: only the last one steers it. */
let holders: readonly HTMLElement[] = [];

function rememberFocus(area: HTMLElement, last: RefObject<HTMLElement | null>): () => void {
  const remember = ({ target }: FocusEvent) => {
    if (target instanceof HTMLElement && target !== area) last.current = target;
  };
  area.addEventListener('focusin', remember);
  return () => area.removeEventListener('focusin', remember);
}

const asWritten = (heading: string): string => heading;

/**
 * A dialog is called by its heading, unless it was given a name of its own. That of whoever speaks in it is none: `nameFor`
 * puts it before the heading. The heading may come later, and change.
 */
function nameByHeading(area: HTMLElement, nameFor: (heading: string) => string): () => void {
  let known = nameFor('');
  const name = () => {
    // A page of somebody else has its heading in its frame.
    const heading = area.querySelector('h1, h2')?.textContent || area.querySelector('iframe')?.title;
    const label = heading && nameFor(heading);
    if (!label || label === known) return;
    if (!area.ariaLabel || area.ariaLabel === known) area.ariaLabel = label;
    known = label;
  };
  name();
  const observer = new MutationObserver(name);
  observer.observe(area, { childList: true, characterData: true, attributeFilter: ['title'], subtree: true });
  return () => observer.disconnect();
}

/**
 * Leads the Tab key round: from the area's edge the browser itself goes on to what comes next. So it enters a page in a
 * frame at its beginning, while a frame that is given the focus has it where it was left.
 */
function goOnFromEdge(area: HTMLElement, isBackward: boolean): void {
  const edge = document.createElement('span');
  edge.tabIndex = -1;
  area.insertBefore(edge, isBackward ? null : area.firstChild);
  edge.focus({ preventScroll: true });
  setTimeout(() => edge.remove());
}

/** `last` is what had the focus in the area, before something else covered that for a while. */
function hold(
  area: HTMLElement,
  last: RefObject<HTMLElement | null>,
  nameFor: (heading: string) => string,
): () => void {
  keepFocus();
  holders = [...holders, area];
  const giveBack = borrowFocus(area);
  const stopNaming = nameByHeading(area, nameFor);
  // At first the area itself, so that a screen reader begins with its name and not with its last button.
  if (!area.contains(document.activeElement)) focusWithin(area, last.current);
  const forget = rememberFocus(area, last);

  const turnRound = (event: KeyboardEvent) => {
    if (event.key !== 'Tab' || holders.at(-1) !== area) return;
    const stops = focusStops(area);
    const [first, last] = [stops[0], stops.at(-1)];
    const current = document.activeElement;
    if (!first) {
      event.preventDefault();
      area.focus();
      return;
    }
    const isAtStart = current === first || current === area;
    if (!area.contains(current) || (event.shiftKey ? isAtStart : current === last)) goOnFromEdge(area, event.shiftKey);
  };
  document.addEventListener('keydown', turnRound);
  return () => {
    holders = holders.filter((other) => other !== area);
    stopNaming();
    forget();
    document.removeEventListener('keydown', turnRound);
    giveBack();
  };
}

export const useFocusTrap: UseFocusTrap = (isActive, nameFor = asWritten) => {
  const ref = useRef(null);
  const last = useRef<HTMLElement>(null);
  useEffect(() => {
    const area: unknown = ref.current;
    return isActive && inBrowser && area instanceof HTMLElement ? hold(area, last, nameFor) : undefined;
  }, [isActive, nameFor]);
  return ref;
};

/** It is nowhere in particular, such as on the page or a screen around the view, or on something that has just been covered. */
function isFocusLost(view: HTMLElement): boolean {
  const { activeElement } = document;
  if (!activeElement || activeElement.contains(view)) return true;
  return activeElement.closest('[inert]') !== null || !activeElement.checkVisibility();
}

/** Only with a role a name is read. */
const SCREEN_ROLE = 'group';
/** All screens, also those that are covered. */
const screens = new WeakSet<Element>();
/** Those in front, each with what names it anew: a tab's screen lies in those of its navigators. */
const named = new Map<HTMLElement, () => void>();
/** Several changes in a row are looked at once: that makes the browser lay out the page. */
const BEFORE_NAMING_MS = 100;

/** Gives a screen the name of its heading, and the page's title, too, as long as it is in front. */
function nameScreen(area: HTMLElement): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const name = () => {
    timer = undefined;
    const ground = area.closest('[inert]');
    // The front screen of one navigator can lie below a screen of another. Below a sheet it still gives the page its name.
    if (ground && screens.has(ground)) return;
    const headings = Array.from(area.querySelectorAll('h1, h2'));
    const heading = headings.find(
      (one) => one.textContent && one.closest('[inert]') === ground && one.checkVisibility(),
    );
    // A brand's page has its heading in its frame.
    const text = heading?.textContent || area.querySelector('iframe')?.title;
    const isNamed = [...named.keys()].some(
      (other) => other !== area && area.contains(other) && other.getAttribute('aria-label') === text,
    );
    if (isNamed) {
      // One name is read once.
      area.removeAttribute('role');
      area.removeAttribute('aria-label');
    } else {
      area.setAttribute('role', SCREEN_ROLE);
      if (text && text !== area.getAttribute('aria-label')) {
        area.setAttribute('aria-label', text);
        for (const [other, nameAnew] of named) if (other !== area && other.contains(area)) nameAnew();
      }
    }
    document.title = text ? `${text} · ${APP}` : APP;
  };
  const nameSoon = () => {
    timer ??= setTimeout(name, BEFORE_NAMING_MS);
  };
  screens.add(area);
  named.set(area, nameSoon);
  nameSoon();
  const observer = new MutationObserver(nameSoon);
  observer.observe(area, { childList: true, characterData: true, attributeFilter: ['title'], subtree: true });
  return () => {
    clearTimeout(timer);
    observer.disconnect();
    named.delete(area);
  };
}

export const useScreenFocus: UseScreenFocus = (isInFront) => {
  const ref = useRef(null);
  const last = useRef<HTMLElement>(null);
  useEffect(() => {
    const area: unknown = ref.current;
    if (!isInFront || !inBrowser || !(area instanceof HTMLElement)) return;
    keepFocus();
    // The screen that had it may be covered only after this one has come up.
    const frame = requestAnimationFrame(() => {
      if (isFocusLost(area)) focusWithin(area, last.current);
    });
    const forget = rememberFocus(area, last);
    const stopNaming = nameScreen(area);
    const stepBack = standInFront(area);
    return () => {
      cancelAnimationFrame(frame);
      stepBack();
      stopNaming();
      forget();
    };
  }, [isInFront]);
  return ref;
};

export const useFocusReturn: UseFocusReturn = () => {
  // A field that comes up with the focus has it before any effect runs.
  const [before] = useState(() => (inBrowser ? document.activeElement : null));
  useEffect(
    () => () => {
      if (!inBrowser || !(before instanceof HTMLElement)) return;
      // It may have been hidden meanwhile, and be shown a moment later.
      requestAnimationFrame(() => {
        if (isFocusLost(before) && before.isConnected) before.focus({ preventScroll: true });
      });
    },
    [before],
  );
};

export const useFocusAgain: UseFocusAgain = (wasOpened) => {
  const ref = useRef(null);
  useEffect(() => {
    const view: unknown = ref.current;
    if (!wasOpened || !inBrowser || !(view instanceof HTMLElement)) return;
    const frame = requestAnimationFrame(() => {
      if (isFocusLost(view)) view.focus();
    });
    return () => cancelAnimationFrame(frame);
  }, [wasOpened]);
  return ref;
};
