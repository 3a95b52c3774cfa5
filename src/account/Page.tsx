/** A page of the account that comes up over the others and is closed at the top. */
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { Header } from '@/shared/ui/headers/Header';
import { OVER_CONTENT } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface PageProps {
  readonly title: string;
  /** In place of going back. */
  readonly onClose?: () => unknown;
  readonly onScrollBeginDrag?: () => void;
  readonly children: ReactNode;
}

export function Page({ title, onClose, onScrollBeginDrag, children }: PageProps) {
  const navigation = useNavigation();
  const { colors, spacing, size } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const close = onClose ?? (() => navigation.canGoBack() && navigation.goBack());
  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <View pointerEvents="box-none" style={OVER_CONTENT}>
        <Header kind="over" fogGradient title={title} onLeave={close} />
      </View>
      <FormScrollView
        onScrollBeginDrag={onScrollBeginDrag}
        contentContainerStyle={{
          paddingTop: top + size.headerBar + spacing.xl,
          paddingHorizontal: spacing.xl,
          paddingBottom: bottom + spacing.xxl,
        }}
      >
        <View style={{ gap: spacing.xl }}>{children}</View>
      </FormScrollView>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
