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
import { checkOutOfSpots } from '@/actions/commands/location/spotCheckIn';
import { placeCommand, resolveContextWithRendering } from '@/actions/service/placement';
import { useWalletCards } from '@/cards/list/data/useWalletCards';
import { useSearchCards } from '@/cards/useCardsRenderData';
import { Bag } from '@/commerce/bag';
import { calculateTimeWindow } from '@/commerce/bag/timeWindow';
import { getMatchingZones, validateZones } from '@/commerce/bag/zones';
import { formatPrice } from '@/commerce/bagScreen/texts';
import {
  canDecreaseQuantity,
  canIncreaseQuantity,
  getQuantityConstraints,
  nextQuantity,
} from '@/commerce/policy/quantities';
import { InventoryService } from '@/commerce/service/inventory';
import { isVariantInStock, type Product } from '@/commerce/service/products';
import { isNetworkError, isOfflineOfferError } from '@/core/errors/actionErrors';
import { AppError } from '@/core/errors/appError';
import { NETWORK, OFFER } from '@/core/errors/codes';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { formatCurrencyDisplay } from '@/core/money/money';
import { detectCountryISO2, isMobileNumber, parsePhoneDetails, validateMobileNumber } from '@/core/phone/mobileNumber';
import { useEffectiveCards } from '@/data/hooks/cards';
import { useActiveOfferCount, useActiveOffers, useExpiredOffers } from '@/data/hooks/listings';
import { RealmProvider } from '@/data/hooks/live';
import { countWidgetUnread } from '@/data/records/badgeCounts';
import { type Card, CardInstance, CardModel, CardQuery } from '@/data/records/cards/card';
import { type WidgetData, WidgetDataInstance, WidgetDataModel } from '@/data/records/cards/widgetData';
import { type Offer, OfferInstance, OfferModel } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import type { PersonContext } from '@/data/records/person/personInsights';
import type { Sharing } from '@/data/records/person/sharing';
import { RewardModel } from '@/data/records/rewards/reward';
import { isRewardOpen } from '@/data/records/rewards/rewardQuery';
import { generateSlotsForDay } from '@/forms/inputs/pickers/slots/slots';
import { groupOffers } from '@/offers/lists/offerSections';
import { useOffers } from '@/offers/useOffers';
import { useShownOffers } from '@/offers/useShownOffers';
import { getMinutesToClose, getOpeningStatus } from '@/places/openingHours';
import { getSyncEngine } from '@/remote/sync/models/models';
import { useRewardsOfCard } from '@/rewards/hooks/rewardsWithVouchers';
import { useRewards } from '@/rewards/useRewards';
import { activeAffinities } from '@/settings/contexts/contextRecords';
import { validateProfileData } from '@/settings/person/personRules';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { cardId, mobileOf, type PersonKey, personId } from '../../../tools/backend/world/people';
import { storeOf, table } from '../../../tools/backend/world/tables';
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
  const [card] = all<Card>('Card');
  const mine = { personId: me, masterId: 'm', cardId: card?.id ?? '' };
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
    'hasUnread, isUnread': [
      () => all<WidgetData>('WidgetData').map((data) => badgeOf(new WidgetDataInstance(data as never))),
      () =>
        all<WidgetData>('WidgetData')
          .map(({ badge }) => countWidgetUnread([{ key: 'bag', badge }]))
          .map((count) => [count, count > 0, count > 0]),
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
    collectStamp: [
      () => ofStampCards(async (id) => (await services.rewardRepository.collectStamp(id)).success),
      () => ofStampCards((id) => look(useRewards).activeRewards.some((reward) => reward.id === id)),
    ],
    processStampTransaction: [
      () => stampedTwice((id) => services.rewardRepository.processStampTransaction(id, ONE_STAMP)),
      () => stampedTwice((id) => services.rewardRepository.collectStamp(id)),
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
      () => LINES.map(({ quantity, status }) => isVariantInStock(productOf(status.inventory), 'v', quantity)),
      () => LINES.map((line) => line.quantity <= getQuantityConstraints(line, undefined).max),
    ],
    validateInventory: [
      async () => {
        const bags = { find: async () => new Bag({ items: LINES }) };
        const inventory = new InventoryService(bags, services.spotSessionManager);
        const shop = [masterId('morrowbean'), cardId('lina', 'morrowbean'), 'default', storeOf('morrowbean')] as const;
        return (await inventory.validateInventory(...shop)).items.map(({ isAvailable }) => isAvailable);
      },
      () => LINES.map((line) => line.quantity <= getQuantityConstraints(line, undefined).max),
    ],
    'canDecreaseQuantity, canIncreaseQuantity': [
      () => steps((...line) => [canDecreaseQuantity(...line), canIncreaseQuantity(...line)]),
      () =>
        steps((quantity, policy, variantId) => {
          const limits = getQuantityConstraints({ variantId }, policy);
          return [nextQuantity(quantity, -1, limits) < quantity, nextQuantity(quantity, 1, limits) > quantity];
        }),
    ],
  },
  people: {
    getLocale: [() => services.settingsService.getLocale(), () => globalI18nManager.getCurrentLanguage()],
    validateMobileNumber: [
      () => NUMBERS.map((number) => validateMobileNumber(number).isValid),
      () => NUMBERS.map((number) => isMobileNumber(number, detectCountryISO2(number))),
    ],
    validateProfileData: [
      () => NUMBERS.map((mobile) => validateProfileData({ mobile }).isValid),
      () => NUMBERS.map((number) => parsePhoneDetails(number).valid),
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
    cleanupExpiredContexts: [
      () =>
        ofOldContexts(async (id) => {
          await services.personRepository.cleanupExpiredContexts(me);
          return contexts().some((context) => context.id === id);
        }),
      () => ofOldContexts((_id, type) => activeAffinities(app.database, me).has(type)),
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
  spots: {
    checkOutByCard: [
      () => leftAtWork(({ id }) => services.spotSessionManager.checkOutByCard(id)),
      () => leftAtWork((card) => checkOutOfSpots(sealed({}), card, services)),
    ],
  },
};

const badgeOf = ({ unreadCount, hasUnread, isUnread }: WidgetDataInstance) => [unreadCount, hasUnread, isUnread];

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

const LINES = [undefined, 0, 2, 50].flatMap((inventory, at) =>
  [1, 3].map((quantity) => ({ id: `${at}-${quantity}`, title: 'Tea', unitPrice: 2, quantity, status: { inventory } })),
);
const steps = (ask: (...line: Parameters<typeof canIncreaseQuantity>) => boolean[]) =>
  [1, 2, 3, 99].map((quantity) =>
    ['few', 'any'].map((id) => ask(quantity, { limit: { variants: { few: { min: 2, max: 3 } } } }, id)),
  );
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
/** What is past its time: what the person likes, and what was of use for a while. */
const ofOldContexts = (ask: (id: string, type: string) => unknown) =>
  inTurn(['brand', 'general'] as const, async (contextType) => {
    const old = {
      contextType,
      contextData: { brandAffinities: {}, interests: [] },
      expiresAt: new Date(Date.now() - 60_000),
    };
    return ask((await services.contextDetectionService.createContext(me, old)).id, contextType);
  });
async function passkeysAfter(remove: () => Promise<void>) {
  await storeCredentialMapping('key', me);
  await remove();
  return findCredentials(me);
}

async function inTurn<Given>(given: readonly Given[], ask: (one: Given) => unknown) {
  const answers: unknown[] = [];
  for (const one of given) answers.push(await ask(one));
  return answers;
}

const ONE_STAMP = { type: 'issue', quantity: 1, level: 1 } as const;
const stampCard = (fields: object = {}) => {
  const levels = [{ level: 1, stamps: [{}, {}, {}] }];
  const given = { personId: me, masterId: 'm', cardId: cardId('lina', 'morrowbean'), state: 'active', levels };
  return app.database.write(() => RewardModel.create(app.database, { ...given, ...fields }));
};
const ofStampCards = (ask: (id: string) => unknown) =>
  inTurn([{}, { state: 'cancelled' }, { endTime: new Date(0) }], (fields) => ask(stampCard(fields).id));
async function stampedTwice(stamp: (id: string) => Promise<unknown>) {
  const reward = stampCard();
  await inTurn([reward.id, reward.id], stamp);
  return reward.levels[0]?.stamps.map(({ stamped }) => Boolean(stamped));
}

/** Somebody who works in the café has sat down at a table, and leaves. */
async function leftAtWork(leave: (card: Card) => unknown) {
  const { spotSessionManager: spots } = services;
  const card = all<Card>('Card').find(({ id }) => id === cardId('lina', 'morrowbean')) as Card;
  const { spot } = table('morrowbean', 3);
  spots.clockIn(card.id, { placeId: spot.placeId });
  const { success } = await spots.checkIn(spot, { cardId: card.id });
  await leave(card);
  return { success, left: spots.getSessionsByCard(card.id).map(({ sessionType }) => sessionType) };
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

/** The comment of each operation says for whom its answer is. The screens ask the other one. */
const DIFFERENT: Readonly<Record<string, readonly [operation: Ask, app: Ask, answers: readonly [unknown, unknown]]>> = {
  'offers.findByCardId': [
    async () => (await services.offerRepository.findByCardId('past')).length,
    async () => (await services.offerRepository.findActiveOffersByCardId('past')).length,
    [1, 0],
  ],
  'rewards.countByCardId': [
    () => services.rewardRepository.countByCardId('past'),
    async () => (await services.rewardRepository.findByCardId('past')).length,
    [1, 0],
  ],
  checkMobileUniqueness: [
    () => services.personRepository.checkMobileUniqueness(mobileOf('priya'), me),
    async () => !(await services.contactService.getProfile(mobileOf('priya'))),
    [true, false],
  ],
  acceptSharing: [
    () => toldServer(() => services.sharingService.acceptSharing(all<Sharing>('Sharing')[0]?.id ?? '', me)),
    () => toldServer(() => services.cardService.acceptCard(cardId('lina', 'morrowbean'))),
    [0, 1],
  ],
  calculateTimeWindow: [
    () => calculateTimeWindow(HOLIDAY.periods, 0, 30),
    () => generateSlotsForDay({ availability: HOLIDAY }, TODAY),
    [{ minTime: 0, maxTime: 30 }, []],
  ],
  getMinutesToClose: [
    () => getMinutesToClose(2300, 2400),
    () => (Number(getOpeningStatus(LATE, { checkDate: EVENING }).nextCloseTime) - Number(EVENING)) / 60_000,
    [60, 180],
  ],
};

const TODAY = new Date();
const open = (day: number, from: number, to: number) => ({ open: { day, time: from }, close: { day, time: to } });
const HOLIDAY = {
  periods: [1, 2, 3, 4, 5, 6, 7].map((day) => open(day, 0, 2400)),
  specific: [{ date: TODAY, periods: [] }],
};
// A Monday.
const EVENING = new Date(2026, 2, 2, 23);
const LATE = { periods: [open(1, 1800, 2400), open(2, 0, 200)] };

async function toldServer(accept: () => Promise<object>) {
  expect(await accept()).not.toMatchObject({ success: false });
  return app.backend.received('Cards.accept').length;
}

it('answers otherwise on purpose', async () => {
  await start('lina');
  const cancelled = { personId: me, masterId: 'm', cardId: 'past', state: 'cancelled' };
  app.database.write(() => OfferModel.create(app.database, cancelled));
  stampCard(cancelled);
  const told: Record<string, unknown> = {};
  for (const [name, [operation, way]] of Object.entries(DIFFERENT)) told[name] = [await operation(), await way()];
  expect(told).toEqual(Object.fromEntries(Object.entries(DIFFERENT).map(([name, [, , answers]]) => [name, answers])));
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
