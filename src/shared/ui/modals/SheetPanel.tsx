/** What a modal shows at the bottom of the screen, drawn as every other sheet: a title, the way out, and the content. */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWindowSize } from '@/platform/windowSize';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding, getBottomSheetStyles } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { SheetHeader, type SheetHeaderProps } from './SheetContent';

interface SheetPanelProps extends SheetHeaderProps {
  /** Scrolls when the screen is too low for it. */
  readonly children: ReactNode;
  /** Stays below the content. */
  readonly footer?: ReactNode;
}

export function SheetPanel({ children, footer, ...header }: SheetPanelProps) {
  const theme = useTheme();
  const { spacing } = theme;
  const insets = useSafeAreaInsets();
  const { height } = useWindowSize();
  const { backgroundStyle, topSpaceStyle } = getBottomSheetStyles(theme, true);
  return (
    <View
      style={[
        backgroundStyle,
        styles.atBottom,
        {
          maxHeight: height - (insets.top || spacing.xl),
          paddingBottom: getBottomInsetPadding(insets.bottom, spacing[BOTTOM_INSET_FALLBACK]),
        },
      ]}
    >
      <View style={topSpaceStyle} />
      <Speaker style={{ paddingTop: 0, marginBottom: spacing.md }} />
      <SheetHeader {...header} />
      <ScrollView
        bounces={false}
        showsVerticalScrollIndicator={false}
        style={styles.content}
        contentContainerStyle={{ paddingTop: spacing.lg, paddingHorizontal: spacing.xl }}
      >
        {children}
      </ScrollView>
      {footer ? <View style={{ paddingTop: spacing.lg, paddingHorizontal: spacing.xl }}>{footer}</View> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  atBottom: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
  content: { flexGrow: 0, flexShrink: 1 },
});
