/** The scroll view for a screen with a form: it brings a field into view that the person has to look at again. */
import { createContext, type RefObject, useCallback, useContext, useRef } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

type Reveal = (view: View) => void;
const RevealContext = createContext<Reveal | null>(null);

/** Null where nothing scrolls. */
export const useRevealInScroll = (): Reveal | null => useContext(RevealContext);

/** For screens whose scroll view is another one: `content` is the view that moves in it. */
export function FormScroll({
  content,
  scrollTo,
  children,
}: {
  readonly content: RefObject<View | null>;
  readonly scrollTo: (y: number) => void;
  readonly children: React.ReactNode;
}) {
  const { spacing } = useTheme();
  const reveal = useCallback<Reveal>(
    (view) => {
      if (content.current) view.measureLayout(content.current, (_, y) => scrollTo(Math.max(0, y - spacing.xxl)));
    },
    [content, scrollTo, spacing.xxl],
  );
  return <RevealContext.Provider value={reveal}>{children}</RevealContext.Provider>;
}

export function FormScrollView({ children, ...props }: ScrollViewProps) {
  const scroll = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const scrollTo = useCallback((y: number) => scroll.current?.scrollTo({ y, animated: true }), []);
  return (
    <ScrollView {...SCROLLVIEW_PROPS} {...props} ref={scroll}>
      <View ref={content}>
        <FormScroll content={content} scrollTo={scrollTo}>
          {children}
        </FormScroll>
      </View>
    </ScrollView>
  );
}
