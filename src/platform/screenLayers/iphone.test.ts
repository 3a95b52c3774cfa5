import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { underLayers } from './index.ios';

it('shows no screen above the dialogs of the app, and none beneath a screen that it covers', () => {
  const stack: [name: string, presentation?: NativeStackNavigationOptions['presentation']][] = [
    ['Wallet'],
    ['Account', 'modal'],
    ['Message', 'transparentModal'],
    ['Browser', 'card'],
    ['Places'],
  ];
  const routes = stack.map(([name]) => ({ key: name, name }));
  const shown = stack.map(([name, presentation]) => {
    const options = underLayers({ presentation, animation: 'fade' });
    if (typeof options !== 'function') throw new Error('Options that know of no other screens');
    const navigation = { getState: () => ({ routes }) } as unknown as Parameters<typeof options>[0]['navigation'];
    return options({ route: { key: name, name, params: undefined }, navigation });
  });
  expect(shown).toEqual(
    ['card', 'card', 'containedTransparentModal', 'containedModal', 'containedModal'].map((presentation) => ({
      presentation,
      animation: 'fade',
    })),
  );
});
