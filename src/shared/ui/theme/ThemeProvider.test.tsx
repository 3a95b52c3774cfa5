import { act, render, renderHook, screen } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { TextInput } from 'react-native';
import { themeStorage } from '@/core/storage/stores';
import { RealmProvider } from '@/data/hooks/live';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { OrvikColors } from './palettes';
import {
  BrandTheme,
  ForcedTheme,
  InstanceTheme,
  OrvikTheme,
  ThemeProvider,
  useBrandMeta,
  useHasThemeOverride,
  useReversedTheme,
  useTheme,
  useThemeMode,
} from './ThemeProvider';
import { type BrandStyle, THEMES } from './theme';

const brand = { light: { primary: '#336699' }, dark: { primary: '#88bbee' } };

let database: Database;
beforeEach(async () => {
  database = await openTestDatabase();
});

function readScope(around: (children: ReactNode) => ReactNode) {
  const read = () => ({
    theme: useTheme(),
    mode: useThemeMode().mode,
    reversed: useReversedTheme(),
    isOverridden: useHasThemeOverride(),
  });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <RealmProvider database={database}>{around(children)}</RealmProvider>
  );
  return renderHook(read, { wrapper }).result.current;
}

it('keeps the mode for the pages that are drawn outside the app', () => {
  const { result } = renderHook(useThemeMode, { wrapper: ThemeProvider });
  expect(themeStorage.getString('themeMode')).toBe('dark');
  act(() => result.current.toggleMode());
  expect(result.current.mode).toBe('light');
  expect(themeStorage.getString('themeMode')).toBe('light');
});

it('draws a brand in the mode asked for', () => {
  const { theme, mode, reversed, isOverridden } = readScope((children) => (
    <ThemeProvider>
      <BrandTheme masterId="master" brand={brand} themeMode="light">
        {children}
      </BrandTheme>
    </ThemeProvider>
  ));
  expect(theme.colors.primary.main).toBe('#336699');
  expect(theme.colors.background).toMatchObject({ primary: THEMES.light.colors.background.primary });
  expect([mode, reversed, isOverridden]).toEqual(['light', THEMES.dark, true]);
});

it('follows the stored brand, and redraws nobody while it stays the same', () => {
  const times = { createdAt: new Date(0), modifiedAt: new Date(0) };
  const store = (id: string, primary: string, name = {}) =>
    act(() => {
      database.write(() => {
        const style = { dark: { primary } };
        database.create('CardMaster', { id, brand: { ...name, style }, ...times }, 'modified');
      });
    });
  store('master', '#112233');

  const { result, rerender } = renderHook(() => ({ theme: useTheme(), meta: useBrandMeta('master') }), {
    wrapper: ({ children }: { children: ReactNode }) => (
      <RealmProvider database={database}>
        <ThemeProvider>
          <BrandTheme masterId="master">{children}</BrandTheme>
        </ThemeProvider>
      </RealmProvider>
    ),
  });
  const first = result.current;
  expect([first.theme.colors.primary.main, first.meta]).toEqual(['#112233', { name: 'Merchant' }]);
  store('another', '#aabbcc');
  rerender(undefined);
  expect(result.current.theme).toBe(first.theme);
  store('master', '#445566', { short: 'Harbour' });
  expect(result.current.theme.colors.primary.main).toBe('#445566');
  expect(result.current.meta?.name).toBe('Harbour');
});

it('keeps what is below it as it is when a brand arrives or goes', () => {
  const below = (style?: BrandStyle) => (
    <RealmProvider database={database}>
      <ThemeProvider>
        <BrandTheme masterId="master" brand={style}>
          <TextInput defaultValue="" />
        </BrandTheme>
      </ThemeProvider>
    </RealmProvider>
  );
  const { rerender } = render(below());
  const input = screen.getByDisplayValue('');
  rerender(below(brand));
  expect(screen.getByDisplayValue('')).toBe(input);
});

it('shows the theme above where the brand has no colours', () => {
  const { theme, isOverridden } = readScope((children) => (
    <ThemeProvider>
      <OrvikTheme>
        <BrandTheme masterId="master" brand={{}}>
          {children}
        </BrandTheme>
      </OrvikTheme>
    </ThemeProvider>
  ));
  expect([theme.colors, isOverridden]).toEqual([OrvikColors, true]);
});

it.each([
  [
    'without a part for the mode',
    { light: { primary: '#112233', background: '#FFFFFF' } },
    [THEMES.dark.colors.background.primary, THEMES.dark.colors.background.elevated, '#88bbee'],
  ],
  [
    'on a background of the other mode',
    { dark: { primary: '#112233', background: '#FFFFFF' } },
    ['#EAEAEA', '#FFFFFF', '#112233'],
  ],
])('draws an instance %s', (_, style, colors) => {
  const { theme, mode } = readScope((children) => (
    <ThemeProvider>
      <BrandTheme brand={brand}>
        <InstanceTheme instanceId="offer" style={style}>
          {children}
        </InstanceTheme>
      </BrandTheme>
    </ThemeProvider>
  ));
  const { background, primary } = theme.colors;
  expect([background.primary, background.elevated, primary.main]).toEqual(colors);
  expect(mode).toBe('dark');
});

it('forces a mode in the colours of the active brand, and works alone', () => {
  const branded = readScope((children) => (
    <ThemeProvider initialMode="light">
      <BrandTheme brand={brand}>
        <ForcedTheme mode="dark">{children}</ForcedTheme>
      </BrandTheme>
    </ThemeProvider>
  ));
  expect([branded.mode, branded.theme.colors.primary.main]).toEqual(['dark', '#88bbee']);
  expect(readScope((children) => <ForcedTheme mode="light">{children}</ForcedTheme>).theme).toBe(THEMES.light);
});

it('says what is missing outside a provider', () => {
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  expect(() => renderHook(useTheme)).toThrow('useTheme must be used within ThemeProvider');
});
