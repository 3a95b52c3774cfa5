import { type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextProps, useWindowDimensions } from 'react-native';
import { inBrowser } from '../host';

const STEP = 0.5;

/** A text that has to get smaller where it has too little room. */
interface Fitted {
  readonly element: HTMLElement;
  readonly numberOfLines: number;
  readonly fullSize: number;
  readonly leastSize: number;
  size: number;
  /** In which it was measured. */
  room: string;
}

const waiting = new Map<HTMLElement, Fitted>();

/** Before the browser draws. */
function fitSoon(text: Fitted): void {
  if (waiting.size === 0) queueMicrotask(fitAll);
  waiting.set(text.element, text);
}

/**
 * All texts of one drawing in steps that they take together: whatever is changed between two measures has the browser
 * lay out the page once more.
 */
function fitAll(): void {
  // One on a covered screen has no room at all, and keeps the size that it will have there again.
  const texts = [...waiting.values()].filter(({ element }) => element.offsetWidth > 0);
  waiting.clear();
  for (const text of texts) {
    // Browsers break a word that is longer than its line, unless they are told to let it stand out.
    if (text.numberOfLines !== 1) text.element.style.overflowWrap = 'normal';
    resize(text, text.fullSize);
  }
  let cut = texts.filter(isCut);
  while (cut.length > 0) {
    cut = cut.filter(({ size, leastSize }) => size - STEP >= leastSize);
    for (const text of cut) resize(text, text.size - STEP);
    cut = cut.filter(isCut);
  }
  for (const text of texts) text.room = roomOf(text);
  // One that gets no smaller had better break its words than lose their ends.
  for (const { element, size, leastSize } of texts) if (size - STEP < leastSize) element.style.overflowWrap = '';
}

const roomOf = ({ element }: Fitted): string => `${element.offsetWidth} ${element.offsetHeight}`;

function resize(text: Fitted, size: number): void {
  text.size = size;
  text.element.style.fontSize = `${size}px`;
}

function isCut({ element, numberOfLines, size }: Fitted): boolean {
  // Letters may reach a little out of their lines.
  return (numberOfLines !== 1 && element.scrollHeight - element.clientHeight > size / 2) || isTooWide(element);
}

/** A fraction of a point is enough for the browser to cut, and is lost in the element's own measures. */
function isTooWide(text: HTMLElement): boolean {
  const { paddingLeft, paddingRight } = getComputedStyle(text);
  const room = text.getBoundingClientRect().width - drawnLength(paddingLeft) - drawnLength(paddingRight);
  return widthOfContent(text) > room + 0.01;
}

/**
 * Browsers say a length as it was asked for and draw it in whole 64ths of a point. Taken as it was asked for,
 * the air around a text would leave too little room in a box that is just as wide as the two.
 */
const drawnLength = (length: string): number => Math.floor((Number.parseFloat(length) || 0) * 64) / 64;

function widthOfContent(text: HTMLElement): number {
  const range = document.createRange();
  range.selectNodeContents(text);
  return range.getBoundingClientRect().width;
}

/** Browsers cut a text that is too long for its lines; this one gets smaller, as on a phone. */
export function ShrinkingText({ ref, ...props }: TextProps & { readonly ref?: Ref<Text> }) {
  const text = useRef<Text>(null);
  useImperativeHandle(ref, () => text.current as Text, []);
  // Drawn again, and so measured again, when the window gives more room.
  useWindowDimensions();

  const { adjustsFontSizeToFit = false, minimumFontScale = 0.1, numberOfLines = 0 } = props;
  const fullSize = StyleSheet.flatten(props.style)?.fontSize;

  useLayoutEffect(() => {
    const element: unknown = text.current;
    if (!adjustsFontSizeToFit || !fullSize || !inBrowser || !(element instanceof HTMLElement)) return;
    const leastSize = fullSize * minimumFontScale;
    const fitted: Fitted = { element, numberOfLines, fullSize, leastSize, size: fullSize, room: '' };
    fitSoon(fitted);
    // The place for the text and the app's own typeface may come later than the text. Not within
    // the report of a new size, which may not change that size again.
    const observer = new ResizeObserver(() =>
      requestAnimationFrame(() => {
        if (fitted.room !== roomOf(fitted)) fitSoon(fitted);
      }),
    );
    observer.observe(element);
    return () => {
      observer.disconnect();
      waiting.delete(element);
      element.style.fontSize = `${fullSize}px`;
    };
  });
  return <Text {...props} ref={text} />;
}
