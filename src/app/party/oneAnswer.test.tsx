/**
 * Services offer more than the screens ask for. Over a real wallet, each such operation has to say what the app says by
 * itself, or the next screen shows something else than the last one.
 */
import { renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import {
  cleanupStaleCredentials,
  findCredentials,
  removeCredentialMapping,
  storeCredentialMapping,
} from '@/account/passkeys/mappings';
import type { Asker } from '@/actions/asker';
import { sealed, textIn } from '@/actions/command/data';
import { placeCommand, resolveContextWithRendering } from '@/actions/service/placement';
import { useWalletCards } from '@/cards/list/data/useWalletCards';
import { useSearchCards } from '@/cards/useCardsRenderData';
import { getMatchingZones, validateZones } from '@/commerce/bag/zones';
import { formatPrice } from '@/commerce/bagScreen/texts';
import { getQuantityConstraints } from '@/commerce/policy/quantities';
import { isVariantInStock, type Product } from '@/commerce/service/products';
import { isNetworkError, isOfflineOfferError } from '@/core/errors/actionErrors';
import { AppError } from '@/core/errors/appError';
import { NETWORK, OFFER } from '@/core/errors/codes';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { formatCurrencyDisplay } from '@/core/money/money';
import { detectCountryISO2, isMobileNumber, validateMobileNumber } from '@/core/phone/mobileNumber';
import { useEffectiveCards } from '@/data/hooks/cards';
import { useActiveOfferCount, useActiveOffers, useExpiredOffers } from '@/data/hooks/listings';
import { RealmProvider } from '@/data/hooks/live';
import { countWidgetUnread } from '@/data/records/badgeCounts';
import { type Card, CardInstance, CardModel, CardQuery } from '@/data/records/cards/card';
import { type WidgetData, WidgetDataInstance, WidgetDataModel } from '@/data/records/cards/widgetData';
import { type Offer, OfferInstance, OfferModel } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import type { PersonContext } from '@/data/records/person/personInsights';
import { RewardModel } from '@/data/records/rewards/reward';
import { isRewardOpen } from '@/data/records/rewards/rewardQuery';
import { groupOffers } from '@/offers/lists/offerSections';
import { useOffers } from '@/offers/useOffers';
import { useShownOffers } from '@/offers/useShownOffers';
import { getSyncEngine } from '@/remote/sync/models/models';
import { useRewardsOfCard } from '@/rewards/hooks/useRewards';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { mobileOf, type PersonKey, personId } from '../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../testing/testApp';
import { bootstrapParty } from './bootstrap';
import { disposePartyServices } from './disposal';
import { triggerPartySyncPhases } from './syncPhases';

// Nobody looks at screens here.
jest.mock('@/shared/ui/overlays/showDialog', () => ({}));

let app: TestApp;
let services: Awaited<ReturnType<typeof bootstrapParty>>;
let me: string;

/** Priya has cards that are hidden, over, given away or begun, Lina offers in every state that there is. */
async function start(person: PersonKey): Promise<void> {
  await globalI18nManager.init();
  me = personId(person);
  app = await startTestApp();
  await app.signIn(person);
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
  const [{ id: cardId } = { id: '' }] = all<Card>('Card');
  const mine = { personId: me, masterId: 'm', cardId };
  const past = new Date(Date.now() - 60_000);
  app.database.write(() => {
    for (const unread of [null, -1, 0, 5])
      WidgetDataModel.create(app.database, { ...mine, key: `bag${unread}`, badge: { unread } });
    CardModel.create(app.database, { personId: me, masterId: 'm', state: 'active', sharer: { name: 'Ben' } });
    for (const when of [{}, { redeemed: past }])
      OfferModel.create(app.database, { ...mine, state: 'active', endTime: past, redemption: { remain: 0 }, when });
    for (const fields of [{ state: 'cancelled' }, { state: 'active', endTime: past }, { state: 'active' }])
      RewardModel.create(app.database, { ...mine, levels: [{ stamps: [{}] }], ...fields });
  });
}
afterEach(disposePartyServices);

const idsOf = (records: Iterable<{ readonly id: string }>) => [...records].map(({ id }) => id).sort();
const all = <T,>(type: string) => [...app.database.objects<T>(type)];

/** What a screen would draw. */
function look<Answer>(hook: () => Answer): Answer {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <RealmProvider database={app.database}>{children}</RealmProvider>
  );
  const { result, unmount } = renderHook(hook, { wrapper });
  const answer = result.current;
  unmount();
  return answer;
}

type Ask = () => unknown;
const AREAS: Record<string, Readonly<Record<string, readonly [operation: Ask, app: Ask]>>> = {
  cards: {
    getActiveCards: [
      async () => idsOf(await services.cardService.getActiveCards(me)),
      () => idsOf(app.database.objects<Card>('Card').filtered(CardQuery.usable, new Date())),
    ],
    getCardOrganization: [
      async () => (await services.cardService.getCardOrganization(me)).cardCount,
      () => look(useEffectiveCards).length,
    ],
    getCurrentStep: [
      () => Promise.all(all<Card>('Card').map(({ id }) => services.cardMasterService.getCurrentStep(id))),
      () => all<Card>('Card').map((card) => new CardInstance(card as CardInstance['instance']).atStep),
    ],
    useSearchCards: [
      () => ['coffee', 'singapore', 'club', '279'].map((text) => idsOf(look(() => useSearchCards(text)))),
      () =>
        ['coffee', 'singapore', 'club', '279'].map((text) => idsOf(look(() => useWalletCards(text, new Set())).cards)),
    ],
    'WidgetDataInstance.unreadCount': [
      () => all<WidgetData>('WidgetData').map((data) => new WidgetDataInstance(data as never).unreadCount),
      () => all<WidgetData>('WidgetData').map((data) => countWidgetUnread([{ key: 'bag', badge: data.badge }])),
    ],
  },
  offers: {
    useActiveOffers: [() => idsOf(look(useActiveOffers)), () => idsOf(look(() => useOffers().activeOffers))],
    useActiveOfferCount: [() => look(useActiveOfferCount), () => look(() => useOffers().activeOffers).length],
    useExpiredOffers: [
      () => idsOf(look(useExpiredOffers).filter(({ kind }) => kind !== OfferKind.TICKET)),
      () => idsOf(groupOffers(look(useShownOffers)).find(({ status }) => status === 'expired')?.items ?? []),
    ],
    isRedeemableNow: [
      () => all<Offer>('Offer').map((offer) => new OfferInstance(offer as OfferInstance['instance']).isRedeemableNow),
      () => all<Offer>('Offer').map((offer) => new OfferInstance(offer as OfferInstance['instance']).canRedeem),
    ],
  },
  rewards: {
    validateRewardRedemption: [
      () =>
        ofEach('Reward', 'Card', async (reward, card) => {
          return (await services.rewardService.validateRewardRedemption(card, reward, {})).valid;
        }),
      () =>
        ofEach('Reward', 'Card', async (reward, card) => {
          const shown = look(() => useRewardsOfCard(card).rewards.map(({ instance }) => instance));
          return shown.some((one) => one.id === reward && isRewardOpen(one, Date.now()));
        }),
    ],
  },
  commerce: {
    formatPrice: [
      () => ['SGD', 'JPY', 'EUR', 'IDR'].map((code) => formatPrice(1234.5, { code })),
      () => ['SGD', 'JPY', 'EUR', 'IDR'].map((code) => formatCurrencyDisplay(1234.5, code)),
    ],
    validateZones: [
      () => ADDRESSES.map((address) => validateZones(address, ZONES)),
      () => ADDRESSES.map((address) => getMatchingZones(address, ZONES, address.country).length > 0),
    ],
    isVariantInStock: [
      () => STOCKS.map((stock) => [1, 3].map((quantity) => isVariantInStock(productOf(stock), 'v', quantity))),
      () =>
        STOCKS.map((inventory) =>
          [1, 3].map((quantity) => quantity <= getQuantityConstraints({ status: { inventory } }, undefined).max),
        ),
    ],
  },
  people: {
    getLocale: [() => services.settingsService.getLocale(), () => globalI18nManager.getCurrentLanguage()],
    validateMobileNumber: [
      () => NUMBERS.map((number) => validateMobileNumber(number).isValid),
      () => NUMBERS.map((number) => isMobileNumber(number, detectCountryISO2(number))),
    ],
    isOfflineOfferError: [() => FAILURES.map(isOfflineOfferError), () => FAILURES.map(isNetworkError)],
    createContextWithHook: [
      () => noted(() => services.personRepository.createContextWithHook(me, NOTE)),
      () => noted(() => services.contextDetectionService.createContext(me, NOTE)),
    ],
    updateContextWithHook: [
      () => changed((id) => services.personRepository.updateContextWithHook(id, { contextData: { mood: 'good' } })),
      () => changed((id) => services.contextDetectionService.updateContext(id, { contextData: { mood: 'good' } })),
    ],
    cleanupStaleCredentials: [
      () => passkeysAfter(() => cleanupStaleCredentials(['key'])),
      () => passkeysAfter(() => removeCredentialMapping('key')),
    ],
  },
  actions: {
    resolveContextWithRendering: [
      () =>
        Promise.all(
          ASKERS.map(async (asker) => {
            const { renderedData } = await resolveContextWithRendering({ data: TEXT, context: { asker } }, services);
            return renderedData.text;
          }),
        ),
      () =>
        Promise.all(
          ASKERS.map(async (asker) => {
            const given = { object: 'app', action: 'open', data: sealed(TEXT), context: { asker } };
            return textIn((await placeCommand(given, {}, services)).command.data, 'text');
          }),
        ),
    ],
  },
};

const ADDRESSES = [
  { country: 'SG', postCode: '160055' },
  { country: 'MY', postCode: '50000' },
  { country: 'MY', postCode: '10000' },
  { country: 'TH', postCode: '50000' },
];
const ZONES = [
  { countryCode: 'SG', price: 2 },
  { countryCode: 'MY', price: 5, qualifier: { postCode: { $regex: '^5' } } },
];

const STOCKS = [undefined, 0, 2, 50];
const productOf = (inventory: number | undefined) => ({ variants: [{ id: 'v', inventory }] }) as unknown as Product;

const NUMBERS = ['+65 6123 4567', '+376 312 345', '+1 201 555 0123', '+65 1', mobileOf('priya'), mobileOf('kenji')];
const offline = new AppError({ code: NETWORK.NETWORK_OFFLINE, message: 'Offline' });
const FAILURES = [
  offline,
  new AppError({ code: OFFER.OFFER_QUALIFY_FAILED, message: 'No offers', cause: offline }),
  new AppError({ code: OFFER.OFFER_QUALIFY_FAILED, message: 'No offers' }),
];

const NOTE = { contextType: 'general', contextData: { interests: ['tea'] } } as const;
const contexts = () =>
  all<PersonContext>('PersonContext').map(({ id, contextType, priority, _contextData, expiresAt }) => ({
    ...{ id, contextType, priority, _contextData },
    isForEver: expiresAt === null,
  }));
/** What is new among what the app knows of the person, and how much of the rest is still there. */
async function noted(note: () => Promise<unknown>) {
  const before = idsOf(contexts());
  await note();
  const [kept, added] = [true, false].map((isOld) => contexts().filter(({ id }) => before.includes(id) === isOld));
  return [before.length - (kept?.length ?? 0), added?.map(({ id: _new, ...context }) => context)];
}
async function changed(change: (id: string) => Promise<unknown>) {
  const { id } = await services.contextDetectionService.createContext(me, NOTE);
  await change(id);
  return contexts().find((context) => context.id === id)?._contextData;
}
async function passkeysAfter(remove: () => Promise<void>) {
  await storeCredentialMapping('key', me);
  await remove();
  return findCredentials(me);
}

const [CAFE, OTHER] = [masterId('ostrella'), masterId('morrowbean')];
const TEXT = { cardMasterIds: [CAFE], text: '{{card.id}} {{card.displayName}} {{cardMaster.name}}' };
const ASKERS: readonly Asker[] = [{}, { page: CAFE }, { page: OTHER }, { open: 'link' }];

async function ofEach(type: string, other: string, ask: (id: string, otherId: string) => Promise<boolean>) {
  const found: string[] = [];
  for (const id of idsOf(all<{ id: string }>(type)))
    for (const otherId of idsOf(all<{ id: string }>(other))) if (await ask(id, otherId)) found.push(`${id} ${otherId}`);
  return found;
}

it.each(Object.entries(AREAS))('is one answer for %s', async (area, operations) => {
  await start(area === 'cards' || area === 'actions' ? 'priya' : 'lina');
  const [said, shown]: [Record<string, unknown>, Record<string, unknown>] = [{}, {}];
  for (const [name, [operation, way]] of Object.entries(operations)) {
    said[name] = await operation();
    shown[name] = await way();
  }
  expect(said).toEqual(shown);
});

it('looks back on more than the screens show, and on all of that', async () => {
  await start('mira');
  const { offerRepository, messageRepository, rewardRepository } = services;
  for (const { id } of all<Card>('Card')) {
    const shown = idsOf(await offerRepository.findActiveOffersByCardId(id));
    expect(idsOf(await offerRepository.findByCardId(id))).toEqual(expect.arrayContaining(shown));
    expect(await rewardRepository.countByCardId(id)).toBeGreaterThanOrEqual(
      (await rewardRepository.findByCardId(id)).length,
    );
  }
  const unread = idsOf(await messageRepository.findUnreads());
  expect(idsOf(await messageRepository.findUnread(me))).toEqual(expect.arrayContaining(unread));
});
