/**
 * Has screen readers say what is drawn in it whenever that changes, whole: a sum, a count, a price on a button. What it
 * begins with they read when they get there.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSpokenChange } from '@/platform/spoken';

interface AnnouncedProps {
  readonly words: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

export function Announced({ words, style, children }: AnnouncedProps) {
  useSpokenChange(words);
  return (
    <View role="status" aria-live="polite" style={style}>
      {children}
    </View>
  );
}
