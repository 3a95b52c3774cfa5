import { act, renderHook } from '@testing-library/react-native';
import type { Page } from '../lists/pages';
import { usePages } from './usePages';

const pagesOf = (text: string): Page[] =>
  text.split(' ').map((ids) => ({ id: ids.charAt(0), ids: [...ids], key: ids }));

function open(text: string, asked?: string) {
  const { result, rerender } = renderHook(
    ({ source, ...options }: { source: Page[]; asked?: string; isBusy: boolean }) => usePages(source, options),
    { initialProps: { source: pagesOf(text), asked, isBusy: false } },
  );
  return {
    change: (next: string, isBusy = false, wish = asked) => rerender({ source: pagesOf(next), asked: wish, isBusy }),
    ask: (id: string) => act(() => result.current.ask(id)),
    /** The pager comes to rest somewhat later than the finger leaves it. */
    turnTo: (place: number) => {
      const { select } = result.current;
      return () => act(() => select(place));
    },
    /** The page in front in brackets. */
    look: () =>
      result.current.pages
        .map(({ ids }, at) => (at === result.current.index ? `[${ids.join('')}]` : ids.join('')))
        .join(' '),
  };
}

it('opens at what was asked for, and stays there whatever comes and goes', () => {
  const screen = open('a bc d', 'c');
  expect(screen.look()).toBe('a [bc] d');
  screen.change('n d c b a');
  expect(screen.look()).toBe('a [c] b d n');
});

it('moves nothing while somebody uses what is in front', () => {
  const screen = open('ab c');
  screen.change('c b a', true);
  expect(screen.look()).toBe('[ab] c');
  screen.change('c b a');
  expect(screen.look()).toBe('[b] a c');
});

it('goes to what is asked for as soon as it is there', () => {
  const screen = open('a b');
  screen.ask('n');
  expect(screen.look()).toBe('[a] b');
  screen.change('a b n');
  expect(screen.look()).toBe('a b [n]');
  screen.change('a b n', false, 'b');
  expect(screen.look()).toBe('a [b] n');
});

it('counts no page that has gone while the pager turned to it', () => {
  const screen = open('a b c');
  const [toLast, toMiddle] = [screen.turnTo(2), screen.turnTo(1)];
  screen.change('a b');
  toLast();
  expect(screen.look()).toBe('[a] b');
  toMiddle();
  expect(screen.look()).toBe('a [b]');
});
