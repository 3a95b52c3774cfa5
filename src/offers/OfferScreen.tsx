/** The offers of a card, or those that somebody names. */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getField, getText, objectsIn } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OfferCard } from './card/OfferCard';
import type { PendingRedemption } from './card/useRedemption';
import { useMoment } from './hooks/useMoment';
import { pileUp, pileUpSections } from './lists/offerPiles';
import { groupOffers, SECTION_TITLES } from './lists/offerSections';
import { indexOfPage } from './lists/pages';
import { CardsScreen, type ListProps } from './screen/CardsScreen';
import { OFFER_ROW_HEIGHT, OfferRow } from './screen/OfferRow';
import { RowList } from './screen/RowList';
import { useAskedOffers, useOpeningWish } from './screen/useAskedOffers';
import { usePages } from './screen/usePages';

interface OfferScreenParams {
  readonly cardId?: string;
  readonly offerId?: string;
  /** Exactly these, whatever the card and the kinds. */
  readonly ids?: readonly string[];
  readonly kinds: readonly string[];
  readonly widgetKey: string;
  readonly isList: boolean;
  readonly pending?: PendingRedemption;
}

/** Routes are opened by links, pushes and brands' actions, too. */
function readParams(params: unknown): OfferScreenParams {
  const offers = getField(params, 'offers', 'list');
  const pending = getField(params, 'pendingRedemption', 'object');
  return {
    cardId: getText(params, 'cardId'),
    offerId: getText(params, 'offerId'),
    ids: offers && objectsIn(offers).flatMap((offer) => getText(offer, 'id') ?? []),
    kinds: (getField(params, 'kinds', 'list') ?? []).filter((kind) => typeof kind === 'string'),
    widgetKey: getText(params, 'widgetKey') ?? 'offer',
    isList: getText(params, 'mode') === 'list',
    pending: pending && {
      items: objectsIn(pending.items),
      through: getField(pending, 'through', 'object'),
      actions: objectsIn(pending.actions),
    },
  };
}

interface OfferListProps extends ListProps {
  readonly offers: readonly Offer[];
  readonly now: Date;
}

function OfferList({ offers, now, onPress, ...list }: OfferListProps) {
  const { t } = useTranslation();
  const rows = useMemo(() => pileUpSections(groupOffers(offers, now), now), [offers, now]);
  const counts = new Map(rows.flatMap(({ items }) => items.map(({ id, ids }) => [id, ids.length])));
  return (
    <RowList
      {...list}
      sections={rows.map(({ status, items }) => ({ title: t(SECTION_TITLES[status]), ids: items.map(({ id }) => id) }))}
      rowHeight={OFFER_ROW_HEIGHT}
      renderRow={(id) => <OfferRow id={id} count={counts.get(id) ?? 1} onPress={onPress} />}
    />
  );
}

export function OfferScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { cardId, offerId, ids, kinds, widgetKey, isList, pending } = readParams(useRoute().params);
  const forget = () => navigation.setParams({ pendingRedemption: undefined } as never);
  const { records, reach } = useAskedOffers({ cardId, ids, kinds }, offerId);
  const offers = useMemo(() => records.filter(({ kind }) => kind !== OfferKind.TICKET), [records]);
  const byId = useMemo(() => new Map(offers.map((offer) => [offer.id, offer])), [offers]);
  const now = useMoment(offers);
  /** In the order in which they matter. */
  const piles = useMemo(() => {
    const sorted = groupOffers(offers, now).flatMap(({ items }) => items);
    return pileUp(sorted, now);
  }, [offers, now]);
  const [isBusy, setBusy] = useState(false);
  const { pages, index, select, ask } = usePages(piles, { asked: offerId, isBusy });
  const page = pages[index];

  useEventSubscription(
    Events.OFFER_NAVIGATE,
    (request) => {
      if (request.cardId !== cardId) return;
      reach(request.offerId);
      ask(request.offerId);
    },
    [cardId],
  );
  useOpeningWish('offerId', offerId, pages, index);

  const choose = (id: string) => {
    const chosen = indexOfPage(pages, id);
    if (chosen >= 0) select(chosen);
  };
  return (
    <CardsScreen
      title={t('offer.screen.title')}
      widgetKey={widgetKey}
      pages={pages}
      index={index}
      current={page && byId.get(page.id)}
      isBusy={isBusy}
      onIndex={select}
      onSelect={choose}
      renderCard={({ id, ids: pile }, place, size) => {
        const offer = byId.get(id);
        return offer ? (
          <OfferCard
            offer={offer}
            {...size}
            stackCount={pile.length}
            isActive={place === index}
            pending={pending && offerId && pile.includes(offerId) ? { ...pending, forget } : undefined}
            onBusy={setBusy}
          />
        ) : null;
      }}
      renderList={(list) => <OfferList offers={offers} now={now} {...list} />}
      startsAsList={isList}
      empty={<Nothing />}
    />
  );
}

function Nothing() {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const navigation = useNavigation();
  return (
    <View style={[styles.nothing, { gap: spacing.xl, padding: spacing.xl }]}>
      <OrvikText size="body2" color="secondary" style={styles.centred}>
        {t('offer.screen.noOffers')}
      </OrvikText>
      {navigation.canGoBack() ? (
        <OrvikButton color="secondary" title={t('buttons.back')} onPress={() => navigation.goBack()} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  nothing: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
