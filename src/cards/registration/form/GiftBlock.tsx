/** What the brand gives to whoever joins. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BENEFIT_ASPECT_RATIO } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { WelcomeOffer } from '../invitation/welcomeOffer';
import { WelcomeGiftMessage } from './WelcomeGiftMessage';

const PICTURE_WIDTH = 96;

export function GiftBlock({ offer: { name, summary = '', imageUrl } }: { readonly offer: WelcomeOffer }) {
  const { t } = useTranslation();
  const { spacing, borderRadius } = useTheme();
  return (
    <View style={{ gap: spacing.sm }}>
      <OrvikText size="caption1" weight="bold" color="secondary" style={styles.header}>
        {t('cardEdit.form.welcomeGift')}
      </OrvikText>
      <View style={[styles.row, { gap: spacing.lg }]}>
        <View style={styles.fill}>
          <WelcomeGiftMessage summary={name || summary} size="title2" />
        </View>
        {imageUrl ? (
          <CachedImage
            source={{ uri: imageUrl }}
            placeholder={IMAGES.OFFER_REWARD_DEFAULT}
            resizeMode="cover"
            accessible={false}
            style={[styles.picture, { borderRadius: borderRadius.sm }]}
          />
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  header: { textTransform: 'uppercase', letterSpacing: 1.5 },
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  picture: { width: PICTURE_WIDTH, aspectRatio: BENEFIT_ASPECT_RATIO },
});
