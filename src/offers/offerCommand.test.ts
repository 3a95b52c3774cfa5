import { nestedActions, runCommand } from '@/actions/testing/runCommand';
import type { ActionContext } from '@/actions/types';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { OfferActionCommand } from './offerCommand';
import { MIA, startTestOffers, type TestOffers } from './testing/offers';

let app: TestOffers;
let led: unknown[];
let unfollow: () => void;
const execute = jest.fn(async (..._given: unknown[]) => ({ success: true, uiActions: [] }) as object);
const addPendingAction = jest.fn();

beforeEach(async () => {
  app = await startTestOffers();
  led = [];
  unfollow = bus.on(Events.NAVIGATION_REQUESTED, ((request: unknown) => led.push(request)) as never);
  execute.mockClear();
});
afterEach(() => unfollow());

function run(action: string, data: PlainObject, context?: ActionContext) {
  const { database, offers } = app;
  const cards = () => database.objects<Card>('Card').filtered('deletedAt == null');
  const findById = async (id: string) => cards().filtered('id == $0', id)[0] ?? null;
  const services = {
    eventEmitter: bus,
    personService: { getPerson: () => ({ id: MIA }) },
    cardRepository: {
      findById,
      findOneActiveById: findById,
      findByMasterIds: async (ids: string[]) => [...cards().filtered('masterId IN $0', ids)],
    },
    cardMasterService: { findById: async (id: string) => database.objectForPrimaryKey<CardMaster>('CardMaster', id) },
    spotSessionManager: { getActiveSession: async () => undefined },
    placeRepository: { findById: async () => null },
    offerService: offers,
    actionService: { execute, addPendingAction },
  };
  return runCommand(new OfferActionCommand(() => services as never), action, data, context);
}

const hour = 3_600_000;
const at = (ms: number): string => new Date(Date.now() + ms).toISOString();

it('leads to the newest offer that the person finds and can still use', async () => {
  await app.give({ id: 'good', createdAt: at(-3 * hour) });
  await app.give({ id: 'over', createdAt: at(-2 * hour), endTime: at(-hour) });
  await app.give({ id: 'of an order', createdAt: at(-hour), orderId: 'other' });
  await app.give({ id: 'hidden', visible: false });
  await app.give({ id: 'deleted', deletedAt: at(-hour) });
  const data = { masterIds: ['template'], orderId: undefined, through: { type: 'qr' } };
  await app.give({ id: 'used', when: { redeemed: at(-hour) }, redemption: { limit: 1, remain: 0 } });
  expect(await run('redeem', { ...data, items: [] })).toMatchObject({
    data: { offerId: 'of an order', navigating: true },
  });
  expect(await run('redeem', { ...data, orderId: 'none' })).toMatchObject({ error: { code: 'NO_OFFERS' } });
  expect(led).toMatchObject([
    {
      route: 'OfferDetail',
      params: { offerId: 'of an order', cardId: 'card', pendingRedemption: { through: data.through } },
    },
  ]);
});

it('uses an offer up at once where that is asked for, after its actions', async () => {
  await app.give({ redemption: { limit: 2, remain: 2 } });
  const open = { object: 'remote', action: 'api', data: {}, context: { asker: { open: 'code' } } };
  const data = { masterIds: ['template'], options: { noNav: true }, actions: [open] };
  expect(await run('redeem', data)).toMatchObject({ success: true, data: { redemption: { offerId: 'offer' } } });
  expect(app.stored('offer').redemption?.remain).toBe(1);
  // How far a command may be trusted goes along with it.
  expect(execute.mock.calls).toMatchObject([[{ object: 'remote', context: { asker: { open: 'code' } } }, {}]]);
  expect(nestedActions.execute).not.toHaveBeenCalled();
});

it.each([
  ['by its id', { offerId: 'offer' }],
  ['by its template', { masterIds: ['template'], options: { noNav: true } }],
])('leaves an offer that only the shop can allow to where it is shown: asked for %s', async (_case, data) => {
  await app.give({ redemption: { limit: 1, remain: 1, authorize: 'scan' } });
  expect(await run('redeem', data)).toMatchObject({ success: true, data: { navigating: true } });
  expect(app.stored('offer').redemption?.remain).toBe(1);
});

it.each([
  ['another brand’s offer', {}],
  ['an offer that lies on no card', { cardId: null }],
])('lets no brand’s page use %s', async (_case, belonging) => {
  await app.give({ ...belonging, redemption: { limit: 1, remain: 1 } });
  const data = { masterIds: ['template'], options: { noNav: true } };
  const result = await run('redeem', data, { asker: { page: 'other' } });
  expect(result).toMatchObject({ success: false, error: { code: 'no_permission' } });
  expect(app.stored('offer').redemption?.remain).toBe(1);
});
