/** The one thing to do with an offer: slide it, scan the shop's code, touch its tag, follow it, or shop with it. */

import type { Ref } from 'react';
import { useState } from 'react';
import type { ScrollView } from 'react-native';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { delay } from '@/core/util/timing';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { SlideButton, type SlideButtonHandle } from '@/shared/ui/buttons/SlideToConfirm';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Authorization, RedemptionConfig } from './redemptionConfig';

interface UseControlProps {
  readonly config: RedemptionConfig;
  readonly isBusy: boolean;
  /** How the last use by a code or a tag went, for a moment. */
  readonly result: boolean | null;
  readonly slideRef: Ref<SlideButtonHandle>;
  readonly scrollRef: React.RefObject<ScrollView | null>;
  readonly screenBgColor: string;
  readonly onSlide: () => void;
  readonly onRead: (authorize: Exclude<Authorization, 'none'>) => Promise<void>;
  readonly onActions: () => Promise<void>;
  readonly onShop?: () => void;
  /** A line below the control. */
  readonly hint?: string;
}

const COPIED_MS = 800;
const TITLES = {
  none: 'offer.redeem.default',
  scan: 'offer.redeem.scanToRedeem',
  nfc: 'offer.redeem.tapToRedeem',
} as const;
const ICONS = { scan: 'qr_code_scanner', nfc: 'contactless' } as const;

export function UseControl({ hint, ...props }: UseControlProps) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing.sm }}>
      <Control {...props} />
      {hint ? (
        <AnnouncedText size="caption2" color="secondary" style={styles.centred}>
          {hint}
        </AnnouncedText>
      ) : null}
    </View>
  );
}

function Control({
  config,
  isBusy,
  result,
  slideRef,
  scrollRef,
  screenBgColor,
  onSlide,
  onRead,
  onActions,
  onShop,
}: Omit<UseControlProps, 'hint'>) {
  const { t } = useTranslation();
  const [isCopied, setCopied] = useState(false);
  const { action, actions, buttonLabel, code, showCodeAfterRedeem, canShop } = config;
  const authorize = action?.authorize;
  if (!authorize && canShop && onShop) return <ShopButton onPress={onShop} />;
  if (!authorize) return null;

  const title = isCopied ? t('common.copied') : (buttonLabel ?? t(TITLES[authorize]));
  const loading = isBusy ? {} : result === null ? null : { result };
  if (authorize === 'scan' || authorize === 'nfc') {
    return (
      <OrvikButton
        size="lg"
        title={title}
        titleStyle={styles.bold}
        icon={{ name: ICONS[authorize], type: 'material' }}
        loading={loading}
        onPress={() => onRead(authorize)}
      />
    );
  }
  if (actions.length > 0) {
    const follow = async () => {
      const isCopying = Boolean(code) && showCodeAfterRedeem;
      setCopied(isCopying);
      if (isCopying) await delay(COPIED_MS);
      await onActions();
      setCopied(false);
    };
    return <OrvikButton size="lg" title={title} titleStyle={styles.bold} loading={loading} onPress={follow} />;
  }
  return (
    <SlideButton
      ref={slideRef}
      scrollRef={scrollRef}
      title={title}
      titleStyle={styles.bold}
      proceeding={isBusy}
      screenBgColor={screenBgColor}
      onConfirm={onSlide}
      testID="use-offer"
    />
  );
}

function ShopButton({ onPress }: { readonly onPress: () => void }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing.sm }}>
      <OrvikButton
        size="lg"
        title={t('offer.actions.shop')}
        titleStyle={styles.bold}
        icon={{ name: 'shopping-bag' }}
        onPress={onPress}
      />
      <OrvikText size="caption1" color="secondary" style={styles.centred}>
        {t('offer.redeem.autoApplyCheckout')}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' }, bold: { fontWeight: 'bold' } });
