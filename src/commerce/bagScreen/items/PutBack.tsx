/** The way back for whoever has taken a line out by mistake. */

import { StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface PutBackProps {
  readonly title: string;
  readonly onPress: () => unknown;
}

export function PutBack({ title, onPress }: PutBackProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { paddingLeft: spacing.md, columnGap: spacing.sm }]}>
      <AnnouncedText size="caption1" color="secondary" style={styles.text}>
        {t('bag.takenOut', { name: title })}
      </AnnouncedText>
      <OrvikButton
        variant="clear"
        size="xs"
        color="primary"
        title={t('bag.putBack')}
        accessibilityLabel={listTexts(t('bag.putBack'), title)}
        onPress={onPress}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  text: { flexShrink: 1 },
});
