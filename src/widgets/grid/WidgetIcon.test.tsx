import { fireEvent, screen } from '@testing-library/react-native';
import { PixelRatio, StyleSheet } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { readDefinition } from '../definitions/readDefinition';
import { WidgetIcon } from './WidgetIcon';

beforeAll(() => globalI18nManager.init());

it('draws an icon as its brand has set it, also without its name', () => {
  jest.spyOn(PixelRatio, 'getFontScale').mockReturnValue(2);
  const props = {
    name: 'tag',
    size: 20,
    allowFontScaling: true,
    maxFontSizeMultiplier: 1.5,
    iconStyle: { opacity: 0.5, transform: [{ scale: 9 }] },
  };
  const definition = readDefinition({ kind: 'uri', key: 'tag', icon: { style: 'icon', props } }, 'c1');
  const press = async () => undefined;
  const looks = {
    label: 'Prices',
    iconConfig: definition?.icon,
    duoIconConfig: undefined,
    value: undefined,
    badge: null,
  };
  draw(<WidgetIcon widget={{ id: 'w', ...looks, onPress: press, onLongPress: press }} showLabel={false} />);
  const glyph = screen.getByTestId('icon-tesvo-tag', { includeHiddenElements: true });
  expect(StyleSheet.flatten(glyph.props.style)).toMatchObject({ fontSize: 30, opacity: 0.5 });
  expect(StyleSheet.flatten(glyph.props.style)).not.toHaveProperty('transform');
  expect(screen.queryByText('Prices', { includeHiddenElements: true })).toBeNull();
  expect(screen.getByRole('button', { name: 'Prices' })).toBeTruthy();
});

it.each([
  { hasOptions: false, opened: 1 },
  { hasOptions: true, opened: 0 },
])('takes a slow tap for one where it offers nothing else ($hasOptions)', ({ hasOptions, opened }) => {
  const onPress = jest.fn(async () => undefined);
  const onLongPress = jest.fn(async () => undefined);
  const looks = { label: 'Offers', iconConfig: undefined, duoIconConfig: undefined, value: undefined, badge: null };
  draw(<WidgetIcon widget={{ id: 'w', ...looks, hasOptions, onPress, onLongPress }} />);
  fireEvent(screen.getByRole('button', { name: 'Offers' }), 'longPress');
  expect(onPress).toHaveBeenCalledTimes(opened);
  expect(onLongPress).toHaveBeenCalledTimes(1);
});

it.each([
  { badge: { unread: 2 }, name: 'Offers, 2 new' },
  { badge: { unread: 0 }, name: 'Offers, something new' },
  { badge: { valid: 3 }, name: 'Offers, 3' },
  { badge: { valid: 0 }, name: 'Offers' },
])('is called by what its badge says, too: $name', ({ badge, name }) => {
  const press = async () => undefined;
  const looks = { label: 'Offers', iconConfig: undefined, duoIconConfig: undefined, value: undefined, badge };
  draw(<WidgetIcon widget={{ id: 'w', ...looks, onPress: press, onLongPress: press }} />);
  expect(screen.getByRole('button', { name })).toBeTruthy();
});

it('is called by its value as the language lists things', async () => {
  await globalI18nManager.changeLanguage('ja');
  const press = async () => undefined;
  const looks = { label: '残高', iconConfig: undefined, duoIconConfig: undefined, value: 36, badge: null };
  draw(<WidgetIcon widget={{ id: 'w', ...looks, onPress: press, onLongPress: press }} />);
  expect(screen.getByRole('button', { name: '残高、36' })).toBeTruthy();
  await globalI18nManager.changeLanguage('en');
});
