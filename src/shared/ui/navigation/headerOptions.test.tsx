import { THEMES } from '@/shared/ui/theme/theme';
import { createNavigationOptions, toFogColor } from './headerOptions';

it.each([
  ['#242424', '#242424d9'],
  ['rgba(10, 20, 30, 0.9)', 'rgba(10, 20, 30, 0.85)'],
  ['rgb(10,20,30)', 'rgba(10, 20, 30, 0.85)'],
  ['transparent', 'transparent'],
])('lets the content shine through %s as %s', (color, fog) => {
  expect(toFogColor(color)).toBe(fog);
});

const { cardScreenOptions, modalScreenOptions } = createNavigationOptions(THEMES.light);

it('gives a page the colour that it asks for, unless it is fogged', () => {
  const headerOf = (fogGradient: boolean) => cardScreenOptions({ backgroundColor: '#123456', fogGradient }).headerStyle;
  expect(headerOf(false)).toEqual({ backgroundColor: '#123456' });
  expect(headerOf(true)).toEqual({ backgroundColor: toFogColor(THEMES.light.colors.background.primary) });
});

it.each([
  [undefined, true, false],
  ['right', false, true],
  ['none', false, false],
] as const)('puts the button of a modal at %s', (backButtonPosition, isLeft, isRight) => {
  const { headerLeft, headerRight } = modalScreenOptions({ title: 'Account', backButtonPosition });
  expect([Boolean(headerLeft), Boolean(headerRight)]).toEqual([isLeft, isRight]);
});
