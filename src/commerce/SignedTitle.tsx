/** The title of a sheet, behind the sign of what it is about. */
import { StyleSheet, View } from 'react-native';
import { HeaderTitle } from '@/shared/ui/headers/HeaderTitle';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface SignedTitleProps {
  readonly title: string;
  readonly icon: Pick<IconDescription, 'name' | 'type'>;
}

export function SignedTitle({ title, icon }: SignedTitleProps) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.sm }]}>
      <OrvikIcon {...icon} size="heading2" color="brand" />
      <View style={styles.title}>
        <HeaderTitle text={title} variant="bottomSheet" isLarge align="left" />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  title: { flexShrink: 1 },
});
