/** A small box beside a place's name: how far it is, or what stands in brackets after the name. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { extractTag } from './placeFacts';
import { formatDistance } from './travelTexts';

interface PlaceLocationTagProps {
  readonly placeName: string;
  /** Metres. */
  readonly distance?: number;
  readonly showDistance?: boolean;
}

export function PlaceLocationTag({ placeName, distance, showDistance = false }: PlaceLocationTagProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const text = showDistance && distance !== undefined ? formatDistance(distance, t) : extractTag(placeName).tag;
  if (!text) return null;
  return (
    <View
      style={[
        styles.box,
        { backgroundColor: colors.background.secondary, borderRadius: borderRadius.sm, paddingHorizontal: spacing.xs },
      ]}
    >
      <OrvikText size="caption1" color="secondary">
        {text}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({ box: { alignSelf: 'flex-start' } });
