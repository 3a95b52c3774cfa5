/** Cards to look forward to, from the brands that ship with the app. The last one leaves the screen at its lower edge. */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useRealmQuery } from '@/data/hooks/live';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getContrastColor } from '@/shared/ui/theme/colors';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { INK } from './AmberScreen';

const SHOWN_CARDS = 4;
const CARD_RATIO = 1012 / 638;
const IN_LIBRARY = 'state == "active" && visible == true && deletedAt == null && discover.enabled == true';

export function ShippedCards() {
  const masters = useRealmQuery<CardMaster>('CardMaster', (all) =>
    all.filtered(IN_LIBRARY).sorted('priority', true),
  ).slice(0, SHOWN_CARDS);
  return (
    <View style={styles.stack}>
      {masters.map(({ id, images, brand }, index) => (
        <ShippedCard
          key={id}
          picture={images[0]?.front ?? ''}
          name={brand?.short ?? ''}
          color={brand?.color ?? INK}
          style={index > 0 && styles.onTop}
        />
      ))}
    </View>
  );
}

interface ShippedCardProps {
  readonly picture: string;
  /** Name and colour stand for the brand until its picture is there. */
  readonly name: string;
  readonly color: string;
  readonly style: StyleProp<ViewStyle>;
}

function ShippedCard({ picture, name, color, style }: ShippedCardProps) {
  const { borderRadius, shadow, spacing } = useTheme();
  const shape = { borderRadius: borderRadius.lg };
  return (
    <View style={[styles.card, shape, { backgroundColor: color }, style, shadowStyle(shadow.primary)]}>
      <OrvikText aria-hidden size="title1" weight="700" color={getContrastColor(color)} style={{ margin: spacing.lg }}>
        {name}
      </OrvikText>
      <CachedImage
        source={{ uri: picture }}
        placeholder={null}
        accessibilityLabel={name}
        style={[StyleSheet.absoluteFill, shape]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  /** As high as what is left of the screen, and no reason to scroll. */
  stack: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minHeight: 0 },
  card: { aspectRatio: CARD_RATIO },
  onTop: { marginTop: '-40%' },
});
