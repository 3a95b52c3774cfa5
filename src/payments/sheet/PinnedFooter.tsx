/** Keeps a sheet's one button below its content, however long that is. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Fog } from '@/shared/ui/scrolling/Fog';
import { BOTTOM_SHEET, getBottomSheetFooterStyles } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export const FOOTER_SIZE = 'lg';

export function PinnedFooter({ children }: { readonly children: ReactNode }) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { footerStyle, footerReserve } = getBottomSheetFooterStyles(theme, bottom, FOOTER_SIZE);
  const surface = theme.colors.background[BOTTOM_SHEET.background];
  return (
    <View>
      {children ? (
        <View pointerEvents="none" style={styles.fog}>
          <Fog isUpward color={surface} height={footerReserve + theme.spacing.md} denseHeight={footerReserve / 2} />
        </View>
      ) : null}
      <View style={[footerStyle, { paddingHorizontal: theme.spacing.xl }]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({ fog: { position: 'absolute', left: 0, right: 0, bottom: 0 } });
