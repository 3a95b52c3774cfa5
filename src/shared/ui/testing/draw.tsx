import { act, render } from '@testing-library/react-native';
import { createElement, Fragment, type ReactElement, type ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { RealmProvider } from '@/data/hooks/live';
import type { Database } from '@/platform/database/types';
import { ModalProvider } from '@/shared/ui/modals/ModalProvider';
import { OverlayHost } from '@/shared/ui/overlays/OverlayHost';
import type { ColorMode } from '@/shared/ui/theme/colors';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';

const METRICS = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 47, left: 0, right: 0, bottom: 34 } };

interface Surroundings {
  /** For whatever reads records. */
  readonly database?: Database;
  readonly mode?: ColorMode;
}

/** What a mode has around its screens, also for `renderHook`. */
export const surroundings =
  ({ database, mode = 'light' }: Surroundings = {}) =>
  ({ children }: { readonly children?: ReactNode }) => {
    const screen = (
      <SafeAreaProvider initialMetrics={METRICS}>
        <ThemeProvider initialMode={mode}>
          <ModalProvider>{children}</ModalProvider>
          <OverlayHost />
        </ThemeProvider>
      </SafeAreaProvider>
    );
    return database ? <RealmProvider database={database}>{screen}</RealmProvider> : screen;
  };

/** Draws a component as the app does: with theme, records, and whatever comes over a screen. */
export const draw = (element: ReactElement | null = null, around?: Surroundings) =>
  render(element ?? createElement(Fragment), { wrapper: surroundings(around) });

/** Lets a dialog or sheet be drawn while its answer is still to come. */
export const startShowing = <Answer,>(show: () => Promise<Answer>): Promise<{ readonly answer: Promise<Answer> }> =>
  act(async () => ({ answer: show() }));
