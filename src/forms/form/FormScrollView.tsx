/**
 * The scroll view for a screen with a form: it keeps what is typed above the keyboard, and brings a
 * field into view that the person has to look at again.
 */
import { createContext, useCallback, useContext, useRef } from 'react';
import { type ScrollViewProps, View } from 'react-native';
import { KeyboardAwareScrollView, type KeyboardAwareScrollViewRef } from 'react-native-keyboard-controller';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

type Reveal = (field: View) => void;
const RevealContext = createContext<Reveal | null>(null);

/** Null where nothing scrolls. */
export const useRevealInScroll = (): Reveal | null => useContext(RevealContext);

interface FormScrollViewProps extends ScrollViewProps {
  /** What stays free between the field and the keyboard, such as room for a button there. */
  readonly bottomOffset?: number;
}

export function FormScrollView({ children, ...props }: FormScrollViewProps) {
  const { spacing } = useTheme();
  const scroll = useRef<KeyboardAwareScrollViewRef>(null);
  const content = useRef<View>(null);
  const reveal = useCallback<Reveal>(
    (field) => {
      if (!content.current) return;
      field.measureLayout(content.current, (_, y) =>
        scroll.current?.scrollTo({ y: Math.max(0, y - spacing.xxl), animated: true }),
      );
    },
    [spacing.xxl],
  );
  return (
    <KeyboardAwareScrollView {...SCROLLVIEW_PROPS} bottomOffset={spacing.xl} {...props} ref={scroll}>
      <View ref={content}>
        <RevealContext.Provider value={reveal}>{children}</RevealContext.Provider>
      </View>
    </KeyboardAwareScrollView>
  );
}
