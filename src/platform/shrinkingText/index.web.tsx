import { type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextProps, useWindowDimensions } from 'react-native';
import { inBrowser } from '../host';

const STEP = 0.5;

function isCut(text: HTMLElement, numberOfLines: number): boolean {
  if (numberOfLines === 1) return isTooWide(text);
  // Letters may reach a little out of their lines.
  return text.scrollHeight - text.clientHeight > Number.parseFloat(text.style.fontSize) / 2 || cutsWord(text);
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

/** Browsers break a word that is longer than its line, unless they are told to let it stand out. */
function cutsWord(text: HTMLElement): boolean {
  text.style.overflowWrap = 'normal';
  const isCutting = isTooWide(text);
  text.style.overflowWrap = '';
  return isCutting;
}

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
    const shrink = () => {
      let size = fullSize;
      element.style.fontSize = `${size}px`;
      while (size - STEP >= fullSize * minimumFontScale && isCut(element, numberOfLines)) {
        size -= STEP;
        element.style.fontSize = `${size}px`;
      }
    };
    shrink();
    // The place for the text and the app's own typeface may come later than the text. Not within
    // the report of a new size, which may not change that size again.
    const observer = new ResizeObserver(() => requestAnimationFrame(shrink));
    observer.observe(element);
    return () => {
      observer.disconnect();
      element.style.fontSize = `${fullSize}px`;
    };
  });
  return <Text {...props} ref={text} />;
}
