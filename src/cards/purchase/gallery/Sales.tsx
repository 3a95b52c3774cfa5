/** The screens that sell, with the prices, names and amounts that are hardest to show. */
import { NavigationContainer, NavigationIndependentTree } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { DenominationCarousel } from '@/cards/giftCards/DenominationCarousel';
import { buildDenominations } from '@/cards/giftCards/denominations';
import { useGiftCardDenominations } from '@/cards/giftCards/useGiftCardDenominations';
import { PlanCards } from '@/cards/join/PlanCards';
import { PricingBox } from '@/cards/join/PricingBox';
import { ProgramOffer } from '@/cards/join/ProgramOffer';
import { resolveCTAPresentment } from '@/cards/join/presentment/ctaPresentment';
import { usePaywallPlanSelection } from '@/cards/join/usePaywallPlanSelection';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useRealm } from '@/data/hooks/live';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import type { Stored } from '@/platform/database/types';
import { facePicture } from '@/shared/ui/gallery/facePicture';
import { Section } from '@/shared/ui/gallery/parts';
import { HighlightsList } from '../program/HighlightsList';

const join = (title: string, unitPrice: number, more: object = {}) => ({ name: 'join', title, unitPrice, ...more });
const gift = (title: string, unitPrice: number, more: object = {}) => ({ title, unitPrice, ...more });

const PRICES: Readonly<Record<string, { currency: string; pricings: object[]; isGift?: boolean; name?: string }>> = {
  'One plan, on sale': { currency: 'SGD', pricings: [join('Friend', 60, { salePrice: { value: 48.5 } })] },
  'Three plans': {
    currency: 'EUR',
    pricings: [join('1 Year', 60), join('2 Years', 108), join('3 Years', 150)],
  },
  'Long names, high prices': {
    currency: 'IDR',
    name: 'The Old Town Society of Friends of Slow Coffee and Fine Pastries',
    pricings: [join('1 Year', 1_234_567.89), join('Two years for the whole family and all of its dogs, 2 Years', 2e6)],
  },
  'Not for sale': { currency: 'SGD', pricings: [] },
  'One amount': { currency: 'USD', isGift: true, pricings: [gift('For anybody', 1_234_567.89)] },
  'Six amounts': {
    currency: 'JPY',
    isGift: true,
    pricings: [1000, 3000, 5000, 10_000, 30_000, 1_234_567].map((amount) => gift(`Level ${amount / 1000}`, amount)),
  },
};
const CASES = Object.entries(PRICES);

const labels = {
  viewCard: 'View card',
  addCard: 'Add card',
  pricingUnavailable: 'Pricing Unavailable',
  joinNow: 'Join',
  renewNow: 'Renew',
  upgradeNow: 'Upgrade',
  buyGiftCard: 'Buy Gift Card',
};

function masterRow(id: string, { currency, pricings, isGift = false, name = 'Harbour' }: (typeof PRICES)[string]) {
  const { source, width, height } = facePicture('#0f766e', '#134e4a');
  return {
    id,
    name,
    description: 'Everything by the water, as often as you like.',
    brand: { short: name, style: { light: { primary: '#0f766e' }, dark: { primary: '#5eead4' } } },
    features: { pay2Join: !isGift },
    storedValue: isGift ? { kind: 'giftcard', style: { color: '#ffffff' } } : undefined,
    images: [{ front: source.uri, width, height }],
    benefits: [{ benefit: 'A seat by the window' }, { benefit: 'No queue, at any hour and on every day of the year' }],
    payments: { currency: { code: currency } },
    commerce: { pricings },
  };
}

const nothing = async () => undefined;

function Offer({ master }: { readonly master: Stored<CardMaster> }) {
  const presentment = resolveCTAPresentment(master, { qualified: true }, [], labels);
  const { selectedIndex, selectPlan } = usePaywallPlanSelection(presentment.plans);
  const [denominations] = useState(() => buildDenominations(master));
  const choice = useGiftCardDenominations(denominations, 4);
  const offer = { master, presentment, personId: 'p', qualification: {}, isCurrent: true, hasFailed: false };
  const { plans, pricing } = presentment;
  return (
    <ProgramOffer offer={{ ...offer, retry: nothing }} isPaying={false} onAccept={nothing}>
      <HighlightsList highlights={presentment.highlights} />
      {plans ? <PlanCards plans={plans} selectedIndex={selectedIndex} onSelect={selectPlan} /> : null}
      {pricing && !plans ? <PricingBox master={master} pricing={pricing} /> : null}
      {presentment.denominations ? (
        <DenominationCarousel
          {...{ master, denominations }}
          quantities={choice.quantities}
          isFull={choice.totalItems >= 4}
          onIncrement={choice.increment}
          onDecrement={choice.decrement}
        />
      ) : null}
    </ProgramOffer>
  );
}

const Stack = createNativeStackNavigator<{ Offer: undefined }>();

function Screen({ id }: { readonly id: string }) {
  const master = useCardMaster(id);
  if (!master) return null;
  return (
    <View style={{ height: 720, marginHorizontal: -16 }}>
      <NavigationIndependentTree>
        <NavigationContainer>
          <Stack.Navigator screenOptions={{ headerShown: false }}>
            <Stack.Screen name="Offer">{() => <Offer master={master} />}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </NavigationIndependentTree>
    </View>
  );
}

export default function Sales() {
  const database = useRealm();
  useEffect(() => {
    database.write(() => {
      for (const [name, prices] of CASES) CardMasterModel.create(database, masterRow(name, prices));
    });
  }, [database]);
  return CASES.map(([name]) => (
    <Section key={name} title={name}>
      <Screen id={name} />
    </Section>
  ));
}
