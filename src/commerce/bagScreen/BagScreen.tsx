/** A card's bag over the whole screen: what is in it, how it reaches the person, and the way to order it. */
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedRef, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { showOpenPayment } from '@/payments/openPayment';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import { HeaderTitle } from '@/shared/ui/headers/HeaderTitle';
import { useIsCovered, useNewTitle } from '@/shared/ui/modals/useModal';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { speakerOf } from '../bag/speaker';
import { ContextSection } from '../fulfillment/ContextSection';
import { findFulfillment } from '../fulfillment/operations';
import { getFulfillmentLabelKey } from '../fulfillment/types';
import type { OrderNote } from '../openOrders';
import { findObstacle } from '../policy/obstacles';
import { useBusyNotice } from './busyNotice';
import { type BagOnScreen, useBag } from './data/useBag';
import { getHeaderTitleDissolveStyle } from './frame';
import { ItemSection } from './items/ItemSection';
import { nextSavingsMode, type SavingsMode } from './items/Savings';
import { type Origin, tellOfFailure } from './order/checkout';
import { useOrdering } from './order/useOrdering';
import { AddonSection } from './sections/AddonSection';
import { DiscountSection } from './sections/DiscountSection';
import { UpsellSection } from './sections/UpsellSection';
import { EmptyState } from './summary/EmptyState';
import { OrderedState } from './summary/OrderedState';
import { SummaryFooter } from './summary/SummaryFooter';

interface BagScreenProps extends BagOnScreen, Origin {
  readonly title: string;
  /** Of the card's widget that "add more" leads to; without it, to where the person came from. */
  readonly addMoreWidgetKey?: string;
  readonly onClose: () => void;
}

export function BagScreen(props: BagScreenProps) {
  const { title, cardId, bags, addMoreWidgetKey, onClose } = props;
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const state = useBag(props);
  const { editor, refresh, isLoading, error, removed, hasShortages } = state;
  const { master, isBusy, run, order, receiptId } = useOrdering(props, state, onClose);
  // An accepted order empties the bag at once. As long as its sheet tells of it, nothing below does.
  const isToldAbove = useIsCovered() && isBusy && order !== undefined && state.items.length === 0;
  const { bag, items } = isToldAbove ? { bag: order.bag, items: order.bag.items } : state;
  const [savingsMode, setSavingsMode] = useState<SavingsMode>('saved');
  const scroll = useAnimatedRef<Animated.ScrollView>();
  const scrollY = useSharedValue(0);
  const follow = useAnimatedScrollHandler({
    onScroll: ({ contentOffset }) => {
      scrollY.value = contentOffset.y;
    },
  });
  const dissolve = useAnimatedStyle(() => {
    const { opacity, translateY } = getHeaderTitleDissolveStyle(scrollY.value);
    return { opacity, transform: [{ translateY }] };
  });
  const isEmpty = !bag || items.length === 0;
  const [image] = master?.images ?? [];
  const cardImage = image?.front || image?.thumbnail || undefined;
  useEffect(() => {
    if (isEmpty) scrollY.value = 0;
  }, [isEmpty, scrollY]);
  useBusyNotice(state.bag);
  // Ordered on another phone, or before a sign-out, it would lie here once more.
  useEffect(() => void bags.hearOfOrders(), [bags]);
  // Whoever has just ordered sees what came of it before a notification leads them elsewhere.
  useDoNotDisturb({ isHeld: order !== undefined });

  // What a refused order lacks stands among the lines.
  useEffect(() => {
    if (hasShortages) scroll.current?.scrollTo({ y: 0, animated: true });
  }, [hasShortages, scroll]);

  const leaveFor = (route: string, params: object) => {
    onClose();
    const request = { route, params: { cardId, ...params }, directNav: true };
    globalEventEmitter.emit<string>(Events.NAVIGATION_REQUESTED, request, 'BagScreen');
  };
  const addMore = () => {
    if (addMoreWidgetKey) leaveFor('CardDetail', { widgetKey: addMoreWidgetKey });
    else onClose();
  };
  const toggleSavings = useCallback(() => setSavingsMode(nextSavingsMode), []);

  const newTitle = isEmpty && order ? t('bag.orderSent') : undefined;
  useNewTitle(newTitle);

  const headerTitle = (
    <Animated.View style={[styles.title, dissolve]}>
      <HeaderTitle kind="over" text={newTitle ?? title} />
    </Animated.View>
  );
  const header = <Header kind="over" title={headerTitle} onLeave={onClose} />;
  const screen = [styles.fill, { backgroundColor: colors.background.primary }];
  const putBack = removed && { title: removed.title, onPress: () => editor.putBack(removed) };
  if (isEmpty) {
    return (
      <View style={screen}>
        {header}
        {order ? (
          <OrderedState
            bag={order.bag}
            cardImage={cardImage}
            orderedAt={order.at}
            onOpenReceipt={receiptId ? () => leaveFor('MessageScreen', { messageId: receiptId }) : undefined}
            onDone={addMore}
          />
        ) : isLoading ? null : error && !bag ? (
          <View style={[styles.fill, styles.centred, { gap: spacing.lg, padding: spacing.xl }]}>
            <OrvikText color="secondary">{t('bag.loadingError')}</OrvikText>
            <OrvikButton title={t('buttons.retry')} onPress={refresh} />
          </View>
        ) : (
          <EmptyState onAddItems={addMore} putBack={putBack} />
        )}
      </View>
    );
  }

  const openPayment = isBusy ? undefined : bags.findOpenPayment(cardId, bag.name);
  const seePayment = async (payment: OrderNote) => {
    const { openOrders, pendingPayments } = getPartyServices();
    await showOpenPayment({
      ...payment,
      showPage: pendingPayments.findPage(payment.orderId),
      settled: openOrders.untilSettled(payment.orderId),
      end: () =>
        bags
          .endPayment(cardId, bag.name)
          .catch((cause: unknown) => tellOfFailure(cause, { bags, shown: bag }, onClose)),
    });
    refresh();
  };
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
      <Speaker isBelowTitle name={speakerOf(items, master)} />
      <Animated.ScrollView
        ref={scroll}
        {...SCROLLVIEW_PROPS}
        onScroll={follow}
        scrollEventThrottle={16}
        contentContainerStyle={{ paddingBottom: spacing.xl }}
      >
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
          onConfigure={editor.configure}
          putBack={putBack}
        >
          <AddonSection {...section} />
        </ItemSection>
        <ContextSection {...section} savings={savings} />
        <DiscountSection {...section} cardImage={cardImage} />
        <UpsellSection data={state.upsell} currency={bag.currency} disabled={isBusy} onAddMore={addMore} />
      </Animated.ScrollView>
      <SummaryFooter
        bag={bag}
        obstacle={findObstacle(bag, hasShortages)}
        onSeePayment={openPayment && (() => void seePayment(openPayment))}
        isBusy={isBusy}
        onChooseWay={() => findFulfillment(section)}
        onCheckout={() => void run()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  title: { maxWidth: '100%' },
});
