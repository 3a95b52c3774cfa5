/**
 * Makes the phone's back button do what the screen's own does. It is always used up here: a screen
 * with nothing behind it stays, instead of closing the app.
 */
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { backButton } from '@/platform/backButton';

interface BackHandlerOptions {
  readonly enabled?: boolean;
  /** In place of going back one screen. */
  readonly onBack?: () => void;
}

export function useScreenBackHandler({ enabled = true, onBack }: BackHandlerOptions = {}): void {
  const navigation = useNavigation();
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  // With the focus and not for as long as the screen lives: the handler added last is asked first,
  // and that could belong to a screen that is covered.
  useFocusEffect(
    useCallback(() => {
      if (!enabled) return;
      return backButton.watch(() => {
        if (latest.current) latest.current();
        else if (navigation.canGoBack()) navigation.goBack();
        return true;
      });
    }, [enabled, navigation]),
  );
}
