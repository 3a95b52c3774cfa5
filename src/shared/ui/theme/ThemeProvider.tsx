/**
 * The theme scopes: each component draws with the theme of the nearest scope above it.
 *
 * The root holds the mode; a brand, an instance, the product's own look and a forced mode
 * each derive a new value for the screens below them, rebuilt only when an input changes,
 * because hundreds of components read it.
 */
import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useState } from 'react';

import { themeStorage } from '@/core/storage/stores';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useWindowSize } from '@/platform/windowSize';
import { type ColorMode, darken, lighten } from './colors';
import { detachBrandStyle } from './roles';
import {
  applyOverridesToTheme,
  type BrandStyle,
  buildThemeOverrides,
  NARROW_THEMES,
  ORVIK_THEME_OVERRIDES,
  THEMES,
  type Theme,
} from './theme';
import { NARROW_WINDOW } from './tokens';

const THEME_MODE_KEY = 'themeMode';

interface ThemeScope {
  readonly theme: Theme;
  /** Those that the window has room for. */
  readonly themes: typeof THEMES;
  /** The mode this scope asks for; a brand's background may give its theme the other one. */
  readonly mode: ColorMode;
  readonly setMode: (mode: ColorMode) => void;
  readonly toggleMode: () => void;
  readonly masterId: string | null;
  readonly instanceId: string | null;
  readonly activeBrand?: BrandStyle;
}

export const ThemeContext = createContext<ThemeScope | null>(null);

function useScope(caller: string): ThemeScope {
  const scope = useContext(ThemeContext);
  if (!scope) throw new Error(`${caller} must be used within ThemeProvider`);
  return scope;
}

interface ThemeProviderProps {
  readonly initialMode?: ColorMode;
  readonly children?: ReactNode;
}

export function ThemeProvider({ initialMode, children }: ThemeProviderProps) {
  const [mode, setMode] = useState<ColorMode>(initialMode ?? 'dark');
  const isKept = initialMode === undefined;

  useEffect(() => {
    if (isKept) themeStorage.set(THEME_MODE_KEY, mode);
  }, [isKept, mode]);

  const themes = useWindowSize().width < NARROW_WINDOW ? NARROW_THEMES : THEMES;
  const toggleMode = useCallback(() => setMode((current) => (current === 'light' ? 'dark' : 'light')), []);
  const value = useMemo<ThemeScope>(
    () => ({ theme: themes[mode], themes, mode, setMode, toggleMode, masterId: null, instanceId: null }),
    [themes, mode, toggleMode],
  );
  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}

interface BrandThemeProps {
  readonly masterId?: string | null;
  readonly brand?: BrandStyle | null;
  readonly themeMode?: ColorMode;
  readonly children?: ReactNode;
}

/** A brand's look, from the given style or else from the stored card master's, which it follows. */
export function BrandTheme({ masterId = null, brand, themeMode, children }: BrandThemeProps) {
  const above = useScope('BrandTheme');
  const stored = useCardMaster(brand ? null : masterId)?.brand?.style;
  const given = brand || stored;
  const style = useMemo(() => detachBrandStyle(given), [given]);

  const value = useMemo<ThemeScope>(() => {
    const mode = themeMode ?? above.mode;
    if (!style || !(style.light?.primary || style.dark?.primary)) {
      return mode === above.mode ? { ...above, masterId } : { ...above, theme: above.themes[mode], mode, masterId };
    }
    const overrides = buildThemeOverrides(style, mode, themeMode !== undefined);
    return {
      ...above,
      theme: applyOverridesToTheme(above.themes[mode], overrides),
      mode,
      masterId,
      activeBrand: style,
    };
  }, [above, style, masterId, themeMode]);
  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}

interface InstanceThemeProps {
  readonly instanceId: string;
  readonly style?: BrandStyle | null;
  readonly children?: ReactNode;
}

export function InstanceTheme({ instanceId, style, children }: InstanceThemeProps) {
  const above = useScope('InstanceTheme');
  const value = useMemo<ThemeScope>(() => {
    const part = style?.[above.mode];
    if (!style || !part || Object.keys(part).length === 0) return above;
    const overrides = buildThemeOverrides(style, above.mode);
    if (Object.keys(overrides).length === 0) return above;
    const base = overrides.mode && overrides.mode !== above.mode ? above.themes[overrides.mode] : above.theme;
    const theme = applyOverridesToTheme(base, overrides);
    if (!part.background) return { ...above, theme, instanceId };
    // The brand gave it paper of its own; what is grouped on that stands out a little.
    const grouped = theme.mode === 'dark' ? lighten(part.background, 0.08) : darken(part.background, 0.05);
    const paper = { colors: { background: { elevated: part.background, grouped } } };
    return { ...above, theme: applyOverridesToTheme(theme, paper), instanceId };
  }, [above, style, instanceId]);
  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}

/** The product's own look, on the screens that no brand owns. */
export function OrvikTheme({ children }: { readonly children?: ReactNode }) {
  const above = useScope('OrvikTheme');
  const value = useMemo<ThemeScope>(
    () => ({ ...above, theme: applyOverridesToTheme(above.theme, ORVIK_THEME_OVERRIDES) }),
    [above],
  );
  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}

const ignoreMode = () => undefined;

/** Light or dark whatever the app's mode, in the active brand's colours; works without a provider. */
export function ForcedTheme({ mode, children }: { readonly mode: ColorMode; readonly children?: ReactNode }) {
  const above = useContext(ThemeContext);
  const value = useMemo<ThemeScope>(() => {
    const brand = above?.activeBrand;
    const themes = above?.themes ?? THEMES;
    return {
      theme: brand ? applyOverridesToTheme(themes[mode], buildThemeOverrides(brand, mode, true)) : themes[mode],
      themes,
      mode,
      setMode: above?.setMode ?? ignoreMode,
      toggleMode: above?.toggleMode ?? ignoreMode,
      masterId: above?.masterId ?? null,
      instanceId: above?.instanceId ?? null,
      activeBrand: brand,
    };
  }, [above, mode]);
  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}

export function useTheme(): Theme {
  return useScope('useTheme').theme;
}

export function useThemeMode(): Pick<ThemeScope, 'mode' | 'setMode' | 'toggleMode'> {
  const { mode, setMode, toggleMode } = useScope('useThemeMode');
  return useMemo(() => ({ mode, setMode, toggleMode }), [mode, setMode, toggleMode]);
}

export function useThemeSelector<Selected>(selector: (theme: Theme) => Selected): Selected {
  const theme = useTheme();
  return useMemo(() => selector(theme), [theme, selector]);
}

export function useLightTheme(): Theme {
  return THEMES.light;
}

export function useDarkTheme(): Theme {
  return THEMES.dark;
}

export function useLightThemeSelector<Selected>(selector: (theme: Theme) => Selected): Selected {
  return useMemo(() => selector(THEMES.light), [selector]);
}

export function useDarkThemeSelector<Selected>(selector: (theme: Theme) => Selected): Selected {
  return useMemo(() => selector(THEMES.dark), [selector]);
}

/** The plain theme of the other mode, for surfaces that stand out from the screen. */
export function useReversedTheme(): Theme {
  const { mode, themes } = useScope('useReversedTheme');
  return themes[mode === 'light' ? 'dark' : 'light'];
}

export function useBrandMasterId(): string | null {
  return useContext(ThemeContext)?.masterId ?? null;
}

export function useInstanceId(): string | null {
  return useContext(ThemeContext)?.instanceId ?? null;
}

export function useHasThemeOverride(): boolean {
  const scope = useContext(ThemeContext);
  return (scope?.masterId ?? scope?.instanceId ?? null) !== null;
}

interface BrandMeta {
  readonly logo?: string;
  readonly name: string;
}

export function useBrandMeta(masterId: string | null | undefined): BrandMeta | null {
  const brand = useCardMaster(masterId)?.brand;
  const logo = brand?.logos?.[0]?.standard ?? undefined;
  const name = brand?.short || brand?.long || 'Merchant';
  const isKnown = Boolean(brand);
  return useMemo(() => (isKnown ? { logo, name } : null), [isKnown, logo, name]);
}
