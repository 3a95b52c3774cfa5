import { type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';

const NUDGE = 40;
const RETURN_AFTER_MS = 500;

interface HintScrollViewProps {
  readonly children?: ReactNode;
  readonly style?: StyleProp<ViewStyle>;
  readonly contentContainerStyle?: StyleProp<ViewStyle>;
}

/** A row that moves a little, once, when there is more of it than can be seen. */
export function HintScrollView({ children, style, contentContainerStyle }: HintScrollViewProps) {
  const view = useRef<ScrollView>(null);
  const width = useRef(0);
  const wayBack = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isStill = useReducedMotion();
  useEffect(() => () => clearTimeout(wayBack.current), []);

  const hint = (contentWidth: number) => {
    if (isStill || wayBack.current || width.current === 0 || contentWidth <= width.current) return;
    view.current?.scrollTo({ x: NUDGE, animated: true });
    wayBack.current = setTimeout(() => view.current?.scrollTo({ x: 0, animated: true }), RETURN_AFTER_MS);
  };
  return (
    <ScrollView
      ref={view}
      horizontal
      showsHorizontalScrollIndicator={false}
      onLayout={({ nativeEvent }) => {
        width.current = nativeEvent.layout.width;
      }}
      onContentSizeChange={hint}
      style={style}
      contentContainerStyle={contentContainerStyle}
    >
      {children}
    </ScrollView>
  );
}
