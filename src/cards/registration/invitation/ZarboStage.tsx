/**
 * The invitation to a brand's card: who invites, what joining brings, and an empty place over which
 * the screen around it draws the card. It reports presses and where things stand, nothing else.
 */
import { useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { CARD_ASPECT_RATIO } from '@/cards/cardGeometry';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BrandStyle } from '@/shared/ui/theme/theme';
import { OfferPicture } from './OfferPicture';
import { getOfferText, type WelcomeOffer } from './welcomeOffer';

export interface InvitingBrand {
  readonly name?: string;
  readonly logoUrl?: string;
}

/** Who shared the card. */
export interface InvitationSharer {
  readonly name: string;
  readonly imageUrl?: string;
  /** What waits on it; else it is the card alone. */
  readonly gives?: 'ticket' | 'offer';
}

const SHARED = {
  card: 'engagement.zarbo.sharedCard',
  ticket: 'engagement.zarbo.sharedTicket',
  offer: 'engagement.zarbo.sharedOffer',
} as const;

interface InvitationTexts {
  readonly brand: InvitingBrand;
  readonly sharer?: InvitationSharer;
  /** The brand has made the card already. */
  readonly isSent?: boolean;
  readonly welcomeOffer?: WelcomeOffer;
  /** Short, such as "2 d". */
  readonly timestamp?: string;
}

export interface ZarboStageProps extends InvitationTexts {
  readonly masterId?: string;
  readonly brandStyle?: BrandStyle;
  /** The button is busy until it resolves. */
  readonly onAccept: () => void | Promise<void>;
  /** Without it there is no way to say "later". */
  readonly onDecline?: () => void;
  readonly onPressIn?: () => void;
  readonly onPressOut?: () => void;
  readonly cardSlotWidth: number;
  /** The top of the card's place within the invitation. */
  readonly onCardSlotLayout?: (top: number) => void;
  /** The height of the whole invitation. */
  readonly onContentLayout?: (height: number) => void;
  /** False leaves the person no choice but to join. */
  readonly toAccept?: boolean;
}

const OFFER_PICTURE_WIDTH = 84;
const LEAST_TEXT_SCALE = 0.65;

export function ZarboStage({ masterId, brandStyle, ...props }: ZarboStageProps) {
  return (
    <BrandTheme masterId={masterId ?? ''} brand={brandStyle}>
      <Invitation {...props} />
    </BrandTheme>
  );
}

function Invitation({
  onAccept,
  onDecline,
  onPressIn,
  onPressOut,
  cardSlotWidth,
  onCardSlotLayout,
  onContentLayout,
  toAccept = true,
  ...texts
}: Omit<ZarboStageProps, 'masterId' | 'brandStyle'>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [isBusy, setBusy] = useState(false);
  const accept = async () => {
    const answer = onAccept();
    if (!answer) return;
    setBusy(true);
    await answer;
    setBusy(false);
  };
  const canDecline = toAccept && onDecline !== undefined;
  const report = (event: LayoutChangeEvent) => onContentLayout?.(event.nativeEvent.layout.height);
  const reportSlot = (event: LayoutChangeEvent) => onCardSlotLayout?.(event.nativeEvent.layout.y);
  return (
    <View onLayout={report} style={{ padding: spacing.xl, paddingBottom: canDecline ? spacing.sm : spacing.xxl }}>
      <Context {...texts} />
      <Offer {...texts} />
      <View
        onLayout={reportSlot}
        style={[styles.slot, { width: cardSlotWidth, marginVertical: spacing.xl }]}
        testID="invitation-card-slot"
      />
      <OrvikButton
        size="sm"
        title={t(texts.sharer ? 'buttons.accept' : 'card.joinNow')}
        loading={isBusy ? {} : null}
        onPress={accept}
        onPressIn={onPressIn}
        onPressOut={onPressOut}
      />
      {canDecline ? (
        <OrvikButton
          size="sm"
          variant="clear"
          color="secondary"
          title={t('buttons.later')}
          onPress={onDecline}
          style={{ marginTop: spacing.xxs }}
        />
      ) : null}
    </View>
  );
}

function Context({ brand, sharer, isSent, timestamp }: InvitationTexts) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const time = timestamp ? (
    <OrvikText nested={sharer !== undefined} size="tip2" color="brand">
      {sharer ? `   ${timestamp}` : timestamp}
    </OrvikText>
  ) : null;
  return (
    <View style={[styles.row, { gap: spacing.md }]}>
      {sharer ? (
        <>
          <Avatar size="md" source={sharer.imageUrl} text={[...sharer.name][0]} />
          <OrvikText size="body2" weight="bold" accessibilityRole="header" style={styles.fill}>
            {t(SHARED[sharer.gives ?? 'card'], { name: sharer.name })}
            {time}
          </OrvikText>
        </>
      ) : (
        <>
          {brand.logoUrl ? <Avatar size="xs" source={brand.logoUrl} accessibilityLabel="" /> : null}
          <OrvikText size="body1" weight="bold" numberOfLines={isSent ? 3 : 2} style={styles.fill}>
            {isSent && brand.name ? t('card.zarboSent', { brand: brand.name }) : brand.name}
          </OrvikText>
          {time}
        </>
      )}
    </View>
  );
}

function Offer({ sharer, welcomeOffer }: InvitationTexts) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  if (!welcomeOffer) {
    return sharer ? null : (
      <OrvikText
        size="body2"
        weight="bold"
        numberOfLines={1}
        adjustsFontSizeToFit
        accessibilityRole="header"
        style={[styles.centred, { marginTop: spacing.lg }]}
      >
        {t('card.zarboInvited')}
      </OrvikText>
    );
  }
  return (
    <View style={[styles.row, { gap: spacing.md, marginTop: spacing.lg }]}>
      <View style={styles.fill}>
        <OrvikText
          size="body2"
          weight="bold"
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={LEAST_TEXT_SCALE}
        >
          {t('engagement.dialogs.joinAndGet')}
        </OrvikText>
        <OrvikText
          size="heading3"
          color="brand"
          numberOfLines={2}
          adjustsFontSizeToFit
          minimumFontScale={LEAST_TEXT_SCALE}
          accessibilityRole="header"
        >
          {getOfferText(welcomeOffer)}
        </OrvikText>
      </View>
      {welcomeOffer.imageUrl ? <OfferPicture uri={welcomeOffer.imageUrl} width={OFFER_PICTURE_WIDTH} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  centred: { textAlign: 'center' },
  slot: { alignSelf: 'center', aspectRatio: CARD_ASPECT_RATIO },
});
