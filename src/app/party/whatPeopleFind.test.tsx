/**
 * Random offers, stamp cards and messages on cards of every sort. Wherever the app speaks of them, it has to mean the
 * same ones: on the card's widgets and in the lists behind them, on the icon and the wallet's rows, in the phone's
 * search and in reminders.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { countCardBadges } from '@/cards/presentation/cardBadges';
import { OrvikEventEmitter } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { getText, getValue } from '@/core/util/objects';
import { RealmProvider } from '@/data/hooks/live';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import {
  isMessageShown,
  isMessageUnreadForBadge,
  type Message,
  MessageModel,
  MessageQuery,
} from '@/data/records/message';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { isOfferOpen, isOfferShown, isOfferUnread } from '@/data/records/offers/offerQuery';
import { OfferKind, OfferState } from '@/data/records/offers/offerVocabulary';
import { type Reward, RewardModel, RewardState } from '@/data/records/rewards/reward';
import { isRewardOpen, isRewardShown, isRewardUnreadForBadge } from '@/data/records/rewards/rewardQuery';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { SearchEntries } from '@/links/searchIndex/entries';
import { useListedMessages } from '@/messages/list/useListedMessages';
import { createMessageRepositoryService } from '@/messages/messageRepository';
import { ReminderService } from '@/notifications/reminderService';
import { useShownOffers } from '@/offers/useShownOffers';
import { matches } from '@/platform/database/matches';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { useRewardsOfCard } from '@/rewards/hooks/rewardsWithVouchers';
import { findDefinitions } from '@/widgets/definitions/cardDefinitions';
import { type RecordType, shownKinds, shownType } from '@/widgets/kinds';
import { queryOf } from '@/widgets/onCards';
import { countUnseen, readUnseen, totalOf } from '@/widgets/unseen';
import { buildWidgetContext } from '@/widgets/widgetContext';
import { createWidget } from './services/areaServices';

const NOW = new Date('2026-05-01T12:00:00Z').getTime();
const HOUR = 3_600_000;
const seed = Number(process.env.SEED) || Math.floor(Math.random() * 2 ** 31);
const ROUNDS = 20;
const RECORDS = 40;

/** Programs by the kinds of their widgets. */
const PROGRAMS = {
  all: [{ kind: 'offer' }, { kind: 'ticket' }, { kind: 'message' }, { kind: 'receipt' }, { kind: 'reward' }],
  some: [{ kind: 'offer', param: { kinds: ['voucher'] } }, { kind: 'receipt' }, { kind: 'message', visible: false }],
  // Nobody can read for which versions of the app the second one is.
  none: [{ kind: 'bag' }, { kind: 'reward', maxAppVersion: 'soon' }],
};
const at = new Date(NOW - HOUR);
const CARDS: Readonly<Record<string, Partial<Card>>> = {
  all: { masterId: 'all' },
  some: { masterId: 'some' },
  none: { masterId: 'none' },
  begun: { masterId: 'all', flow: { steps: ['register', 'done'], at: 0 } },
  given: { masterId: 'all', state: 'transferring' },
  hidden: { masterId: 'all', hiddenAt: at },
  deleted: { masterId: 'all', deletedAt: at },
};

let state = seed;
function random(count: number): number {
  state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0;
  return Math.floor((state / 2 ** 32) * count);
}
const oneOf = <T,>(values: readonly T[]): T => values[random(values.length)] as T;
/** Mostly nothing, else an hour before, now, or some time later. */
const time = () => oneOf([null, null, null, null, -1, 0, 1, 48]);
const momentOr = (hours: number | null) => (hours === null ? null : new Date(NOW + hours * HOUR));

const common = (id: string) => ({
  id,
  personId: 'anna',
  masterId: 'm',
  templateId: 't',
  cardId: oneOf([...Object.keys(CARDS), 'all', 'all', 'some', null]),
  createdAt: new Date(NOW - random(90) * HOUR),
  visible: oneOf([true, true, true, true, null, false]),
  ...Object.fromEntries(['activeTime', 'startTime', 'endTime', 'purgeTime'].map((name) => [name, momentOr(time())])),
  deletedAt: oneOf([null, null, null, null, at]),
});
const when = (...names: string[]) => Object.fromEntries(names.map((name) => [name, oneOf([null, null, at])]));

const RECORDS_OF = {
  Offer: (id: string) => ({
    ...common(id),
    name: 'Tea',
    brand: 'Leaf',
    kind: oneOf([...Object.values(OfferKind), OfferKind.VOUCHER, OfferKind.TICKET]),
    state: oneOf([...Object.values(OfferState), ...Array(6).fill(OfferState.ACTIVE)]),
    redemption: { remain: oneOf([null, null, 0, 2]), limit: oneOf([null, 2]) },
    when: { ...when('viewed'), redeemed: oneOf([null, null, null, at]), authorized: oneOf([null, null, null, at]) },
  }),
  Message: (id: string) => ({
    ...common(id),
    subject: 'News',
    sender: { name: 'Leaf' },
    kind: oneOf(['message', 'message', 'receipt', 'discover', null]),
    when: when('viewed'),
    _disliked: oneOf([null, null, false, true]),
  }),
  Reward: (id: string) => ({
    ...common(id),
    name: 'Ten cups',
    state: oneOf([...Object.values(RewardState), RewardState.ACTIVE, RewardState.ACTIVE]),
    levels: oneOf([[], [{ stamps: [{ stamped: true }, {}] }], [{ completedAt: at, stamps: [{ stamped: true }] }]]),
    transactions: oneOf([[], [{ id: 's', type: oneOf(['issue', 'deduct']), createdAt: momentOr(oneOf([-2, 0])) }]]),
    when: { ...when('viewed'), withdrawn: oneOf([null, null, null, null, at]) },
  }),
};
const TWINS = {
  Offer: { shown: isOfferShown, open: isOfferOpen, unseen: isOfferUnread },
  Message: {
    shown: isMessageShown,
    open: (message: Message, now: number) => matches(message, MessageQuery.open, now),
    unseen: isMessageUnreadForBadge,
  },
  Reward: { shown: isRewardShown, open: isRewardOpen, unseen: isRewardUnreadForBadge },
} as unknown as Record<RecordType, Record<'shown' | 'open' | 'unseen', (record: object, now: number) => boolean>>;
const MODELS = { Offer: OfferModel, Message: MessageModel, Reward: RewardModel };
const TYPES = Object.keys(RECORDS_OF) as RecordType[];

const idsOf = (records: Iterable<{ readonly id: string }>) => [...records].map(({ id }) => id).sort();
let database: Database;

beforeEach(async () => {
  await globalI18nManager.init();
  jest.useFakeTimers({ now: NOW, doNotFake: ['setImmediate', 'nextTick'] });
  setPartyServices({ eventEmitter: new OrvikEventEmitter() } as unknown as PartyServices);
  standIns.setPermission('notifications', 'granted');
  database = await openTestDatabase();
});
afterEach(() => {
  jest.useRealTimers();
  clearPartyServices();
  standIns.reset();
});

function fill(): void {
  database.write(() => {
    for (const [id, widgets] of Object.entries(PROGRAMS)) {
      const named = widgets.map((widget) => ({ key: widget.kind, id: `${id}-${widget.kind}`, ...widget }));
      CardMasterModel.create(database, { id, name: id, widgets: named });
    }
    for (const [id, fields] of Object.entries(CARDS)) CardModel.create(database, { id, personId: 'anna', ...fields });
    for (const type of TYPES) {
      for (let index = 0; index < RECORDS; index++) MODELS[type].create(database, RECORDS_OF[type](`${type}-${index}`));
    }
  });
}

const nobody = {
  personService: { getPerson: () => null },
  cardService: { getCardACL: async () => [] },
  spotSessionManager: { getActiveSession: async () => undefined, getShiftSession: () => null },
  placeRepository: { findById: async () => null },
};
const wrapper = ({ children }: { children: ReactNode }) => (
  <RealmProvider database={database}>{children}</RealmProvider>
);

type ListHook = (cardId: string, kinds: readonly string[]) => readonly string[];
const useOffers: ListHook = (cardId, kinds) => idsOf(useShownOffers({ cardId, kinds }));
const useMessages: ListHook = (cardId, kinds) => useListedMessages(cardId, kinds);
const useRewards: ListHook = (cardId) => idsOf(useRewardsOfCard(cardId).rewards.map(({ instance }) => instance));
const LISTS: Record<RecordType, ListHook> = { Offer: useOffers, Message: useMessages, Reward: useRewards };

function listed(useList: ListHook, cardId: string, kinds: readonly string[]): readonly string[] {
  const { result, unmount } = renderHook(() => useList(cardId, kinds), { wrapper });
  const ids = result.current;
  unmount();
  return ids;
}

/** The person opens the card and looks behind each of its widgets. */
async function lookAt(cardId: string) {
  const card = database.objectForPrimaryKey<Card>('Card', cardId);
  const master = database.objectForPrimaryKey<CardMaster>('CardMaster', card?.masterId ?? '');
  const context = card && master && (await buildWidgetContext(card, master, nobody));
  const found: Record<RecordType, string[]> = { Offer: [], Message: [], Reward: [] };
  let unread = 0;
  for (const definition of context ? findDefinitions(context) : []) {
    const type = shownType(definition);
    if (!context || !type || !definition.visible) continue;
    const widget = createWidget(definition, context);
    await widget.initialize();
    const list = listed(LISTS[type], cardId, shownKinds(definition));
    expect([definition.kind, widget.visible]).toEqual([definition.kind, list.length > 0]);
    unread += widget.badge?.unread ?? 0;
    found[type].push(...list);
    await widget.destroy();
  }
  return { found, unread };
}

async function planned() {
  const shown: Array<{ nav: unknown; fireAt: number }> = [];
  const notificationManager = {
    scheduled: async () => [],
    cancel: async () => undefined,
    show: async ({ data, fireAt }: { data: { data: string }; fireAt: Date }) =>
      shown.push({ nav: JSON.parse(data.data).nav, fireAt: fireAt.getTime() }),
  };
  const eventEmitter = new OrvikEventEmitter();
  const end = new ReminderService({
    eventEmitter,
    notificationManager,
    bagService: {},
    settingsService: { getUser: () => undefined },
    messageRepository: createMessageRepositoryService(eventEmitter),
  } as unknown as ConstructorParameters<typeof ReminderService>[0]).begin();
  await jest.advanceTimersByTimeAsync(15_000);
  end();
  return shown.flatMap(({ nav, fireAt }) => {
    const ids = ['offer', 'ticket', 'message'].flatMap((kind) =>
      (getValue(nav, 'route') as object[]).flatMap((step) => getText(step, `${kind}.id`) ?? []),
    );
    return ids.map((id) => ({ id, fireAt }));
  });
}

it(`is the same everywhere (SEED=${seed})`, async () => {
  for (let round = 0; round < ROUNDS; round++) {
    jest.setSystemTime(NOW);
    fill();
    for (const type of TYPES) {
      const all = database.objects<{ id: string }>(type);
      for (const which of ['shown', 'open', 'unseen'] as const) {
        const inHand = all.filter((record) => TWINS[type][which](record, NOW));
        expect(idsOf(inHand)).toEqual(idsOf(all.filtered(queryOf(type, which), new Date(NOW))));
      }
    }

    const cards = ['all', 'some', 'none', 'begun'];
    const looks = new Map<string, Awaited<ReturnType<typeof lookAt>>>();
    for (const cardId of cards) looks.set(cardId, await lookAt(cardId));
    const onCards = (type: RecordType) => [...looks.values()].flatMap(({ found }) => found[type]);

    // The icon and the wallet's rows.
    const unseen = readUnseen(database);
    const ofNoCard = [...unseen.offers, ...unseen.messages, ...unseen.rewards].filter(({ cardId }) => !cardId);
    const badges = countCardBadges(Object.keys(CARDS), { ...unseen, widgetData: [] }, NOW);
    const rows = Object.keys(CARDS).map((cardId) => [cardId, badges.get(cardId)?.total.unread]);
    expect(rows).toEqual(Object.keys(CARDS).map((cardId) => [cardId, looks.get(cardId)?.unread ?? 0]));
    expect(totalOf(countUnseen(unseen)) - ofNoCard.length).toBe(
      [...looks.values()].reduce((sum, { unread }) => sum + unread, 0),
    );

    // The phone's search.
    const entries = new SearchEntries(database);
    for (const type of TYPES) {
      const open = onCards(type).filter((id) => {
        const record = database.objectForPrimaryKey(type, id);
        return record && TWINS[type].open(record, NOW);
      });
      expect(idsOf(await entries.build(type.toLowerCase() as 'offer'))).toEqual(open.sort());
    }

    // Whoever presses a reminder finds what it is about.
    for (const { id, fireAt } of await planned()) {
      jest.setSystemTime(fireAt);
      const type = id.split('-')[0] as RecordType;
      const { cardId } = database.objectForPrimaryKey<Offer | Message | Reward>(type, id) ?? {};
      if (cardId) expect((await lookAt(cardId)).found[type]).toContain(id);
    }
    database.write(() => {
      for (const type of [...TYPES, 'Card', 'CardMaster', 'Widget']) database.delete(database.objects(type));
    });
  }
});

it.each([
  { type: 'Offer', fields: { kind: 'voucher', state: 'pending' } },
  { type: 'Message', fields: { kind: 'message' } },
  { type: 'Reward', fields: { state: 'active', levels: [{}] } },
] as const)('comes to a list that stays open when its time comes ($type)', async ({ type, fields }) => {
  const { result } = renderHook(() => LISTS[type]('all', ['voucher', 'message']), { wrapper });
  const begins = new Date(NOW + HOUR);
  const about = { id: 'one', personId: 'anna', cardId: 'all', masterId: 'm', templateId: 't', when: {} };
  act(() =>
    database.write(() => {
      CardModel.create(database, { id: 'all', personId: 'anna', masterId: 'all' });
      MODELS[type].create(database, { ...about, ...fields, activeTime: begins, startTime: begins });
    }),
  );
  expect(result.current).toEqual([]);
  await act(() => jest.advanceTimersByTimeAsync(HOUR + 10));
  expect(result.current).toEqual(['one']);
});
