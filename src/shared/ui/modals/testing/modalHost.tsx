import { act } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { OverlayHost } from '@/shared/ui/overlays/OverlayHost';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';
import { ModalProvider } from '../ModalProvider';

const METRICS = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 47, left: 0, right: 0, bottom: 34 } };

/** What a mode has around its screens, so that tests can show whatever comes over them. */
export const modalHost = (screen?: ReactNode) => (
  <SafeAreaProvider initialMetrics={METRICS}>
    <ThemeProvider initialMode="light">
      <ModalProvider>{screen}</ModalProvider>
      <OverlayHost />
    </ThemeProvider>
  </SafeAreaProvider>
);

/** Lets a dialog or sheet be drawn while its answer is still to come. */
export const startShowing = <Answer,>(show: () => Promise<Answer>): Promise<{ readonly answer: Promise<Answer> }> =>
  act(async () => ({ answer: show() }));
