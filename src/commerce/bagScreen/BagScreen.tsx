/** A card's bag over the whole screen: what is in it, how it reaches the person, and the way to order it. */
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagItem } from '../bagRecord';
import { ContextSection } from '../fulfillment/ContextSection';
import { getFulfillmentLabelKey } from '../fulfillment/types';
import { findObstacle } from '../policy/obstacles';
import { useBusyNotice } from './busyNotice';
import { type BagOnScreen, useBag } from './data/useBag';
import { ItemSection } from './items/ItemSection';
import { nextSavingsMode, type SavingsMode } from './items/Savings';
import { checkOut, type Origin, tellOfFailure } from './order/checkout';
import { AddonSection } from './sections/AddonSection';
import { DiscountSection } from './sections/DiscountSection';
import { UpsellSection } from './sections/UpsellSection';
import { EmptyState } from './summary/EmptyState';
import { SummaryFooter } from './summary/SummaryFooter';

export interface BagScreenProps extends BagOnScreen, Origin {
  readonly title: string;
  /** Of the card's widget that "add more" leads to; without it, to where the person came from. */
  readonly addMoreWidgetKey?: string;
  readonly onClose: () => void;
}

const CLOSE = { name: 'close', type: 'material' } as const;

export function BagScreen(props: BagScreenProps) {
  const { title, cardId, bags, addMoreWidgetKey, onClose } = props;
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const state = useBag(props);
  const { bag, items, editor, refresh, isLoading, error } = state;
  const master = useCardMaster(bag?.masterId);
  const [savingsMode, setSavingsMode] = useState<SavingsMode>('saved');
  const [isBusy, setBusy] = useState(false);
  const ordering = useRef<object>(null);
  const scroll = useRef<ScrollView>(null);
  const { hasShortages } = state;
  useBusyNotice(bag);

  // What a refused order lacks stands among the lines.
  useEffect(() => {
    if (hasShortages) scroll.current?.scrollTo({ y: 0, animated: true });
  }, [hasShortages]);

  const addMore = () => {
    onClose();
    if (!addMoreWidgetKey) return;
    const request = { route: 'CardDetail', params: { cardId, widgetKey: addMoreWidgetKey }, directNav: true };
    globalEventEmitter.emit<string>(Events.NAVIGATION_REQUESTED, request, 'BagScreen');
  };
  const order = async () => {
    if (ordering.current || !bag) return;
    const own = {};
    ordering.current = own;
    setBusy(true);
    const onLeft = () => {
      // A payment may end long after the person has ordered anew.
      if (ordering.current !== own) return;
      ordering.current = null;
      setBusy(false);
    };
    const { brand, name, merchantId } = master ?? {};
    const shop = { brandName: brand?.short || brand?.long || name || '', merchantId: merchantId ?? undefined };
    try {
      const reread = async () => {
        await editor.settled();
        return state.reread();
      };
      await checkOut({ bags, services: getPartyServices(), shop, origin: props, shown: bag, reread, onLeft });
    } catch (cause) {
      await tellOfFailure(cause, onClose);
    } finally {
      onLeft();
      void refresh();
    }
  };
  const currencyCode = bag?.currency.code ?? '';
  const configure = useCallback((item: BagItem) => editor.configure(item, currencyCode), [editor, currencyCode]);
  const toggleSavings = useCallback(() => setSavingsMode(nextSavingsMode), []);

  const header = <Header title={title} leftButton={null} rightButton={{ icon: CLOSE, onPress: onClose }} />;
  const screen = [styles.fill, { backgroundColor: colors.background.primary }];
  if (!bag || items.length === 0) {
    return (
      <View style={screen}>
        {header}
        {isLoading ? null : error && !bag ? (
          <View style={[styles.fill, styles.centred, { gap: spacing.lg, padding: spacing.xl }]}>
            <OrvikText color="secondary">{t('bag.loadingError')}</OrvikText>
            <OrvikButton title={t('buttons.retry')} onPress={refresh} />
          </View>
        ) : (
          <EmptyState onAddItems={addMore} />
        )}
      </View>
    );
  }

  const [image] = master?.images ?? [];
  const cardImage = image?.front || image?.thumbnail || undefined;
  const savings = {
    savingsMode,
    onSavingsToggle: toggleSavings,
    currency: bag.currency,
    discountsApplied: bag.discountsApplied,
  };
  const section = { bag, bags, cardId, refresh, disabled: isBusy };
  return (
    <View style={screen}>
      {header}
      <ScrollView ref={scroll} {...SCROLLVIEW_PROPS} contentContainerStyle={{ paddingBottom: spacing.xl }}>
        <ItemSection
          {...savings}
          items={items}
          policy={bag.policy}
          disabled={isBusy}
          mismatchedIds={bag.fulfillmentMismatchedItemIds}
          methodLabel={bag.fulfillment && t(getFulfillmentLabelKey(bag.fulfillment.type))}
          mostOf={state.mostOf}
          onUpdateQuantity={editor.setQuantity}
          onRemove={editor.remove}
          onConfigure={configure}
        />
        <ContextSection {...section} savings={savings} />
        <AddonSection {...section} />
        <DiscountSection {...section} cardImage={cardImage} />
        <UpsellSection
          data={state.upsell}
          currency={bag.currency}
          cardImage={cardImage}
          disabled={isBusy}
          onAddMore={addMore}
        />
      </ScrollView>
      <SummaryFooter
        bag={bag}
        obstacle={findObstacle(bag, hasShortages)}
        isPaymentOpen={!isBusy && bags.isLocked(cardId, bag.name)}
        isBusy={isBusy}
        // The button would wait for the end of a payment that the person has left.
        onCheckout={() => void order()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centred: { alignItems: 'center', justifyContent: 'center' },
});
