/** Cards to look forward to, from the brands that ship with the app. The last one leaves the screen at its lower edge. */
import { StyleSheet, View } from 'react-native';
import { useRealmQuery } from '@/data/hooks/live';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { INK } from '../AmberScreen';

const SHOWN_CARDS = 4;
const CARD_RATIO = 1012 / 638;
const IN_LIBRARY = 'state == "active" && visible == true && deletedAt == null && discover.enabled == true';

export function ShippedCards() {
  const { borderRadius, shadow } = useTheme();
  const masters = useRealmQuery<CardMaster>('CardMaster', (all) =>
    all.filtered(IN_LIBRARY).sorted('priority', true),
  ).slice(0, SHOWN_CARDS);
  return (
    <View style={styles.stack}>
      {masters.map(({ id, images, brand }, index) => (
        <View
          key={id}
          style={[
            styles.card,
            { borderRadius: borderRadius.lg, backgroundColor: brand?.color ?? INK },
            index > 0 && styles.onTop,
            shadowStyle(shadow.primary),
          ]}
        >
          <CachedImage
            source={{ uri: images[0]?.front ?? '' }}
            accessibilityLabel={brand?.short ?? ''}
            style={[StyleSheet.absoluteFill, { borderRadius: borderRadius.lg }]}
          />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  /** As high as what is left of the screen, and no reason to scroll. */
  stack: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minHeight: 0 },
  card: { aspectRatio: CARD_RATIO },
  onTop: { marginTop: '-44%' },
});
