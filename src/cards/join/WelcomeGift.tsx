import { StyleSheet, View } from 'react-native';
import type { WelcomeOfferSummary } from '@/cards/flow/registrationRequest';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BENEFIT_ASPECT_RATIO } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** What the brand gives for joining. */
export function WelcomeGift({ offer }: { readonly offer: WelcomeOfferSummary }) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const sentence = t('cardEdit.form.welcomeGiftMessage');
  const [before = '', after = ''] = sentence.split('%offer%');
  const box = { borderRadius: borderRadius.lg, backgroundColor: colors.background.elevated };
  return (
    <View style={[styles.box, box]}>
      <CachedImage
        source={offer.imageUrl ? { uri: offer.imageUrl } : undefined}
        placeholder={IMAGES.OFFER_REWARD_DEFAULT}
        style={styles.picture}
      />
      <View style={{ padding: spacing.lg, gap: spacing.xxs }}>
        <OrvikText size="caption1" weight="bold" color="brandSecondary">
          {t('cardEdit.form.welcomeGift')}
        </OrvikText>
        <OrvikText size="body2">
          {before}
          <OrvikText nested weight="bold" color="brand">
            {offer.summary}
          </OrvikText>
          {after}
        </OrvikText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  picture: { width: '100%', aspectRatio: BENEFIT_ASPECT_RATIO },
});
