/** The cards that people keep for payments, and what else their phone can pay with. */

import { useFocusEffect, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Page } from '@/account/Page';
import { getFlagEmoji } from '@/core/countries/countries';
import { OS } from '@/core/device/deviceFacts';
import { toAppError } from '@/core/errors/appError';
import { PAYMENT, PROVIDER, Service } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { useEventSubscriptions } from '@/core/events/hooks';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { Provider } from '@/core/providers/vocabulary';
import { getPartyServices } from '@/core/services';
import { getText } from '@/core/util/objects';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { checkAppInstalled } from '@/settings/capabilities/appDetection';
import { getPaymentAppsByCapability, PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { getRegions } from '@/settings/installation/context';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { SwipeableListProvider } from '@/shared/ui/lists/SwipeableList';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { type StaggerOptions, useSectionStyle, useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SPRING_DAMP_ENTRANCE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { SavedPaymentMethod } from '../payment';
import {
  getAppStoreUrls,
  getCardBrandIcon,
  getPaymentMethodIcon,
  getSupportedCardBrands,
  scalePaymentIcon,
} from '../paymentIcons';
import { expiryDateOf, findDifference } from '../service/listing';
import { expiryOf, listPhoneMethods, type PhoneMethod } from './listing';

const log = logger('PaymentManagement');
const ICON = scalePaymentIcon(30);
const SMALL_ICON = scalePaymentIcon(20);
const ENTRANCE: StaggerOptions = {
  sections: 2,
  contentBaseDelay: 150,
  staggerDelay: 70,
  initialTranslateY: 16,
  spring: SPRING_DAMP_ENTRANCE,
};
const CHANGES = [Events.PAYMENT_METHOD_ADDED, Events.PAYMENT_METHOD_REMOVED, Events.PAYMENT_METHOD_UPDATED] as const;

interface Kept {
  readonly cards: readonly SavedPaymentMethod[];
  readonly others: readonly PhoneMethod[];
  readonly takesCards: boolean;
}

/** What is wrong with the card itself, people can mend. */
const CARD_FAULTS: readonly unknown[] = [
  Service.PAYMENT.PAYMENT_CARD_EXPIRED,
  Service.PAYMENT.PAYMENT_CARD_DECLINED,
  PAYMENT.PAYMENT_CARD_INVALID,
];

const nameOf = ({ lastFourDigits }: SavedPaymentMethod): string => `•••• ${lastFourDigits ?? ''}`;

/** Before somebody looks for a card that isn't taken. */
function TakenBrands() {
  const { spacing, borderRadius } = useTheme();
  const brands = getSupportedCardBrands();
  const names = listTexts(...brands.map(({ displayName }) => displayName));
  return (
    <View accessible accessibilityRole="image" accessibilityLabel={names} style={[styles.brands, { gap: spacing.sm }]}>
      {brands.map(({ name, icon }) => (
        <CachedImage key={name} source={icon} style={[SMALL_ICON, { borderRadius: borderRadius.xxs }]} />
      ))}
    </View>
  );
}

async function isInstalled(type: string): Promise<boolean> {
  const [app] = getPaymentAppsByCapability(type as PaymentMethodType);
  return app ? checkAppInstalled(app.uriScheme, app.packageName) : false;
}

async function load(personId: string): Promise<Kept> {
  const { paymentService, settingsService } = getPartyServices();
  const configured = Object.keys(settingsService.getPayments().config ?? {});
  const [supported, saved] = await Promise.all([
    paymentService.getSupportedMethods(),
    paymentService.getSavedMethods(personId, PaymentMethodType.CARD),
  ]);
  const regions = getRegions();
  const others = await listPhoneMethods({ configured, supported, regions, isInstalled });
  const takesCards = configured.includes(PaymentMethodType.CARD) && supported.includes(PaymentMethodType.CARD);
  // The latest is the one that people look for.
  return { cards: [...saved].reverse(), others, takesCards };
}

export function PaymentManagementScreen() {
  const { params } = useRoute();
  const { t } = useTranslation();
  const { spacing, colors, borderRadius } = useTheme();
  const [personId] = useState(
    () => getText(params, 'personId') || getPartyServices().personService.getPerson()?.id || '',
  );
  const [kept, setKept] = useState<Kept>();
  const [hasFailed, setFailed] = useState(false);
  const [isAdding, setAdding] = useState(false);
  /** Their rows fold away first; of two removed quickly neither comes back. */
  const [leavingIds, setLeavingIds] = useState<readonly string[]>([]);
  useDoNotDisturb();
  const entrance = useStaggerEntrance(ENTRANCE);
  useFocusEffect(entrance.enter);
  const [firstStyle, secondStyle] = [useSectionStyle(entrance, 0), useSectionStyle(entrance, 1)];

  const refresh = useCallback(async () => {
    try {
      setKept(await load(personId));
      setFailed(false);
    } catch (cause) {
      log.warn('The payment methods can’t be read', {}, cause);
      setFailed(true);
    }
  }, [personId]);
  useEffect(() => void refresh(), [refresh]);
  useEventSubscriptions(
    CHANGES.map((event) => ({ event, handler: () => void refresh() })),
    [refresh],
  );

  const complain = (code?: string) => {
    feel('notificationError');
    const isUnready = code === Service.CARD.CARD_NOT_FOUND;
    // Payment cards are kept with the person's card of the product itself. Only the server can say that it is missing.
    if (isUnready) {
      const message = 'ORVIK card not found - required for card payment methods';
      emitSystemEvent<string>(Events.PAYMENT_SETUP_ERROR, { error: 'MISSING_ORVIK_CARD', message, personId });
    }
    const usual = t(isUnready ? 'payment.management.unready' : 'payment.management.failed');
    const message = CARD_FAULTS.includes(code) ? errMessage(code) : usual;
    return showErrorDialog({ message, buttons: isUnready ? 'okContact' : 'ok' });
  };

  const add = async () => {
    if (!requireNetwork()) return;
    setAdding(true);
    try {
      const type = PaymentMethodType.CARD;
      const request = { type, provider: Provider.STRIPE, personId, source: 'payment_management' } as const;
      const { success, error } = await getPartyServices().paymentService.setupPaymentMethod(request);
      if (success) feel('notificationSuccess', 'payment_method_add_success');
      else if (error?.code !== PROVIDER.PROVIDER_USER_CANCELLED) await complain(error?.code);
    } catch (cause) {
      const { code } = toAppError(cause);
      if (code !== Service.PAYMENT.PAYMENT_CANCELED) await complain(code);
    } finally {
      setAdding(false);
    }
  };

  const fullNameOf = (card: SavedPaymentMethod) => listTexts(nameOf(card), findDifference(card, kept?.cards ?? []));

  const askToRemove = async (card: SavedPaymentMethod) => {
    if (!requireNetwork()) return;
    const choice = await showSystemDialog({
      title: t('payment.management.removeTitle'),
      message: t('payment.management.removeMessage', { method: fullNameOf(card) }),
      buttons: [
        { title: t('buttons.cancel'), style: 'cancel' },
        { title: t('buttons.delete'), style: 'destructive' },
      ],
    });
    if (choice === 1) setLeavingIds((known) => [...known, card.id]);
  };
  const remove = async ({ id, type, provider, paymentMethodId }: SavedPaymentMethod) => {
    const { paymentService } = getPartyServices();
    try {
      if (paymentMethodId) {
        const method = { type, provider, external: { paymentMethodId } };
        // There they were added, whichever brand's card has led here.
        await paymentService.deletePaymentMethod(ORVIK_ID, personId, method);
      }
      await paymentService.removeSavedMethod(personId, provider, id);
      feel('notificationSuccess', 'payment_method_removed');
    } catch (cause) {
      log.warn('A card can’t be removed', {}, cause);
      setLeavingIds((known) => known.filter((leaving) => leaving !== id));
      await complain(toAppError(cause).code);
    }
  };

  const expiryText = (card: SavedPaymentMethod) => {
    const { expiryMonth: month, expiryYear: year } = card;
    const date = expiryDateOf(card);
    if (!month || !year || !date) return undefined;
    const texts = { valid: 'validThru', soon: 'expiringSoon', expired: 'expired' } as const;
    return t(`payment.management.${texts[expiryOf(month, year)]}`, { date });
  };

  const group = { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg };
  const title = t('payment.management.title');
  if (hasFailed) {
    return (
      <Page title={title}>
        <OrvikText color="secondary">{t('payment.management.failed')}</OrvikText>
        <OrvikButton variant="outline" title={t('buttons.retry')} onPress={refresh} />
      </Page>
    );
  }
  if (!kept) return <Page title={title}>{null}</Page>;
  const { cards, others, takesCards } = kept;
  return (
    <Page title={title}>
      {takesCards || cards.length > 0 ? (
        <Animated.View style={[{ gap: spacing.md }, firstStyle]}>
          <OrvikText color="secondary">{t('payment.management.description')}</OrvikText>
          {cards.length > 0 ? (
            <SwipeableListProvider>
              <View style={[styles.group, group]}>
                {cards.map((card) => (
                  <SwipeableRow
                    key={card.id}
                    name={nameOf(card)}
                    isInPlace
                    onDelete={() => askToRemove(card)}
                    collapsing={leavingIds.includes(card.id)}
                    onCollapseComplete={() => remove(card)}
                  >
                    <ListItem
                      image={getCardBrandIcon(card.brand) ?? getPaymentMethodIcon(card.type)}
                      imageProps={{ style: ICON }}
                      title={nameOf(card)}
                      subtitle={expiryText(card)}
                      right={
                        <IconButton
                          icon={{ name: 'trash-o', color: 'secondary' }}
                          accessibilityLabel={listTexts(t('buttons.delete'), fullNameOf(card))}
                          onPress={() => askToRemove(card)}
                        />
                      }
                    />
                  </SwipeableRow>
                ))}
              </View>
            </SwipeableListProvider>
          ) : null}
          {takesCards ? (
            <>
              <OrvikButton
                size="lg"
                icon={{ name: 'add', type: 'material' }}
                title={t('payment.management.addCard')}
                loading={isAdding ? {} : undefined}
                onPress={add}
              />
              <TakenBrands />
              <OrvikText size="caption1" color="secondary" style={styles.text}>
                {t('payment.management.privacyNote')}
              </OrvikText>
            </>
          ) : null}
        </Animated.View>
      ) : null}
      {others.length > 0 ? (
        <Animated.View style={[{ gap: spacing.md }, secondStyle]}>
          <OrvikText size="title1" weight="bold" accessibilityRole="header">
            {t('payment.management.available')}
          </OrvikText>
          <View style={[styles.group, group]}>
            {others.map(({ type, name, icon, countries, isMissing }) => (
              <ListItem
                key={type}
                image={icon}
                imageProps={{ style: ICON }}
                title={name}
                subtitle={isMissing ? t('payment.management.install') : undefined}
                value={countries.map(getFlagEmoji).join(' ') || undefined}
                onPress={
                  isMissing
                    ? async () => links.open(addressOf(getAppStoreUrls(type)?.[OS] ?? '')).catch(() => complain())
                    : undefined
                }
              />
            ))}
          </View>
          <OrvikText size="caption1" color="secondary" style={styles.text}>
            {t('payment.management.regionalNote')}
          </OrvikText>
        </Animated.View>
      ) : null}
      {!takesCards && cards.length + others.length === 0 ? (
        <OrvikText color="secondary" style={styles.text}>
          {t('payment.management.emptyState')}
        </OrvikText>
      ) : null}
    </Page>
  );
}

const styles = StyleSheet.create({
  group: { overflow: 'hidden' },
  text: { textAlign: 'center' },
  brands: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
});
