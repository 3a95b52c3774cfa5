import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { lock, release, resetState } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { EngageService } from './engageService';
import type { Engage, EngagementAnswer, EngagementRequest } from './service/engagement';
import type { EngagementSource } from './service/sources';

const SECOND = 1000;
const bus = new OrvikEventEmitter();
let service: EngageService;
let shown: string[];
let items: Record<EngagementSource['name'], string[]>;
let statuses: Record<string, string>;
let broken: string[];
let hasCardOfBrand: boolean;
const execute = jest.fn();
const addPendingAction = jest.fn();
const completed: string[] = [];
/** Offers of which the person has been told. */
const told: string[] = [];
let stopHosting: () => void;

/** Of any card, or of the one behind the "@". */
const source = (name: EngagementSource['name']): EngagementSource => ({
  name,
  find: async (cardId, passOver, interrupted) => {
    if (broken.includes(name)) throw new Error('Gone');
    const isNews = (one: string) => !passOver.includes(one) && (!told.includes(one) || interrupted.includes(one));
    const isThere = (one: string) => cardId === '*' || !one.includes('@') || one.endsWith(`@${cardId}`);
    const id = items[name].find((one) => isNews(one) && isThere(one));
    const isNested = name === 'action' && id?.startsWith('do');
    const engage: Engage | undefined = id
      ? {
          engageId: id,
          object: name === 'action' ? 'engage' : name,
          action: isNested ? 'action' : id.startsWith('ticket') ? 'ticket' : 'zarbo',
          isStored: name === 'action',
          data: {
            ids: [id],
            ...(id !== 'bare' && { title: id }),
            ...(isNested && { nestedAction: { object: 'offer', action: 'request' } }),
          },
        }
      : undefined;
    return engage;
  },
});

beforeEach(() => {
  jest.useFakeTimers();
  openStore(MMKV_INSTANCE_IDS.ENGAGEMENT).clearAll();
  shown = [];
  broken = [];
  hasCardOfBrand = true;
  completed.length = 0;
  told.length = 0;
  store.dispatch(resetState());
  items = { card: [], reward: [], offer: [], action: [] };
  statuses = { notifications: 'allowed', location: 'allowed' };
  execute.mockReset().mockResolvedValue({ success: true, uiActions: [] });
  addPendingAction.mockReset();
  const services = {
    eventEmitter: bus,
    permissionRepository: {
      checkPermission: async (feature: string) => {
        if (broken.includes('permissions')) throw new Error('No answer');
        return { status: statuses[feature] };
      },
    },
    offerService: {
      markOffersAsNotified: async (ids: readonly string[]) => {
        told.push(...ids);
      },
    },
    cardRepository: { hasCardOfBrand: async () => hasCardOfBrand },
    placeListService: { hasOfficialPlaces: async (cardId: string) => cardId === 'shop' },
    actionRepository: { markActionCompleted: async (id: string) => void completed.push(id) },
    actionService: { execute, addPendingAction },
  } as unknown as ConstructorParameters<typeof EngageService>[0];
  service = new EngageService(services, [source('card'), source('reward'), source('offer'), source('action')]);
  stopHosting = bus.on(Events.ENGAGEMENT_READY, ({ engageId, onOutcome }: EngagementRequest) => {
    shown.push(engageId);
    onOutcome?.('shown');
  });
});
afterEach(() => {
  service.dispose();
  stopHosting();
  jest.useRealTimers();
});

const wait = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);
async function begin(): Promise<void> {
  service.signalPartyReady(() => false);
  bus.emit(Events.PARTY_CARD_RESTORATION_COMPLETED, { personId: 'p' });
  await wait();
}
async function answer(more: EngagementAnswer = {}): Promise<void> {
  bus.emit(Events.ENGAGEMENT_CLOSED, { ...more, engageId: shown.at(-1) });
  await wait();
}
const ticket = (engageId: string): Engage => ({ engageId, object: 'offer', action: 'ticket', data: { ids: ['t'] } });

it('waits for screens and the first synchronisation, but not for ever', async () => {
  items.offer = ['offer'];
  expect(await service.nextEngage()).toMatchObject({ reason: 'party_not_ready' });
  service.signalPartyReady(() => false);
  await wait(9 * SECOND);
  expect(shown).toEqual([]);
  await wait(SECOND + 1);
  expect(shown).toEqual(['offer']);
});

it('shows the most important first, each once', async () => {
  items = { card: ['card'], reward: ['reward'], offer: ['offer'], action: ['action'] };
  statuses.notifications = 'unknown';
  bus.emit(Events.UPDATE_AVAILABLE, { type: 'recommended', current: '1', latest: '2' });
  service.queueEngage(ticket('door'));
  service.setResting(true);
  await begin();
  for (let left = 6; left > 0; left -= 1) await answer();
  expect(shown).toEqual(['door', 'update-2', 'card', 'reward', 'offer', 'action']);
});

it('asks for a permission only when the person has had nothing but their cards before them for a while', async () => {
  statuses.notifications = 'unknown';
  items.offer = ['offer'];
  const asksAfter = async (seconds: number) => {
    await wait(seconds * SECOND);
    return shown.includes('primer_notifications');
  };
  await begin();
  await answer();
  // They have just signed in, and opened nothing.
  service.setResting(true);
  expect(await asksAfter(60)).toBe(false);
  service.setResting(false);
  service.setFocusedCard('library');
  service.setFocusedCard();
  // Wherever they are, it isn't the wallet, or the wallet has no cards yet.
  expect(await asksAfter(60)).toBe(false);
  service.queueEngage({ engageId: 'primer_notifications', object: 'action', action: 'primer', data: {} });
  await service.nextEngage();
  expect(await asksAfter(60)).toBe(false);
  service.setResting(true);
  expect(await asksAfter(4)).toBe(false);
  service.setResting(false);
  expect(await asksAfter(60)).toBe(false);
  service.setResting(true);
  store.dispatch(lock('sheet'));
  expect(await asksAfter(60)).toBe(false);
  store.dispatch(release('sheet'));
  expect(await asksAfter(4)).toBe(false);
  expect(await asksAfter(2)).toBe(true);
});

it('asks nobody for notifications to whom none can come, until they have a card of a brand', async () => {
  statuses.notifications = 'unknown';
  hasCardOfBrand = false;
  await begin();
  service.setFocusedCard('library');
  service.setFocusedCard();
  service.setResting(true);
  await wait(60 * SECOND);
  expect(shown).toEqual([]);
  hasCardOfBrand = true;
  // They have been to the library, and are back.
  service.setResting(false);
  service.setResting(true);
  await wait(6 * SECOND);
  expect(shown).toEqual(['primer_notifications']);
});

it('lets nothing but tickets past a needed update', async () => {
  items.offer = ['offer'];
  await begin();
  bus.emit(Events.UPDATE_AVAILABLE, { type: 'force', current: '1', latest: '2' });
  await answer();
  await answer();
  service.queueEngage(ticket('door'));
  await answer();
  await answer();
  expect(shown).toEqual(['offer', 'update-2', 'update-2', 'door', 'update-2']);
});

it('is done with a stored pop-up that says nothing', async () => {
  items.action = ['bare'];
  await begin();
  expect([shown, completed]).toEqual([[], ['bare']]);
});

it('goes on with the others when a source fails', async () => {
  items = { ...items, card: ['card'], offer: ['offer'] };
  broken = ['card', 'reward', 'permissions'];
  await begin();
  expect(shown).toEqual(['offer']);
});

it.each([
  { cardId: 'library', asked: [] },
  { cardId: 'shop', asked: ['primer_location'] },
])('asks for the place only when the person has come back from a card with stores: $cardId', async (one) => {
  statuses.location = 'unknown';
  await begin();
  service.setFocusedCard(one.cardId);
  await wait(10 * SECOND);
  expect(shown).toEqual([]);
  service.setFocusedCard();
  service.setResting(true);
  service.triggerDeferredDiscovery();
  await wait(6 * SECOND);
  expect(shown).toEqual(one.asked);
});

it('leaves a code alone that the person holds to a reader', async () => {
  items.offer = ['offer'];
  let isShown = true;
  await begin();
  await answer();
  items.offer = ['another'];
  service.setFocusedCard('c', () => isShown);
  await wait(5 * SECOND);
  expect(shown).toEqual(['offer']);
  isShown = false;
  await wait(SECOND);
  expect(shown).toEqual(['offer', 'another']);
});

it('shows five pop-ups in two minutes, and the sixth when the first is two minutes ago', async () => {
  items.offer = ['1', '2', '3', '4', '5', '6'];
  await begin();
  for (let left = 6; left > 0; left -= 1) await answer();
  expect(shown).toHaveLength(5);
  await wait(119 * SECOND);
  expect(shown).toHaveLength(5);
  await wait(2 * SECOND);
  expect(shown.at(-1)).toBe('6');
});

it('shows what a notification is about before all that is older', async () => {
  items.offer = ['one', 'two', 'three'];
  service.signalPartyReady(() => false);
  bus.emit(Events.PARTY_CARD_RESTORATION_COMPLETED, { personId: 'p' });
  expect(await service.nextEngage('*', { about: { object: 'offer', id: 'two' } })).toMatchObject({ success: true });
  await answer();
  expect(shown.slice(0, 2)).toEqual(['two', 'one']);
});

it('covers the code of a card only with what the person has pressed for, as soon as it is there', async () => {
  items.offer = ['older', 'pressed'];
  await service.nextEngage('card', { about: { object: 'offer', id: 'pressed' }, isAwaited: true });
  service.setFocusedCard('card', () => true);
  await begin();
  expect(shown).toEqual(['pressed']);
  await answer();
  await wait(SECOND);
  expect(shown).toEqual(['pressed']);
  service.setFocusedCard();
  service.triggerDeferredDiscovery();
  await wait(SECOND);
  expect(shown).toEqual(['pressed', 'older']);
});

it('hears only the answer to what is shown', async () => {
  items.offer = ['one', 'two'];
  await begin();
  bus.emit(Events.ENGAGEMENT_CLOSED, { engageId: 'another' });
  await wait(SECOND);
  expect(shown).toEqual(['one']);
});

describe('a pop-up that something else took the place of', () => {
  const leadTo = async (cardId?: string) => {
    await answer({ isInterrupted: true });
    await wait(SECOND);
    service.setFocusedCard(cardId);
    bus.emit(Events.ENGAGE_NAVIGATION_COMPLETED, { route: 'CardDetail' });
    await wait(SECOND);
  };

  it('comes again where it belongs, and not over the screen that the person was led to', async () => {
    items.offer = ['one@a', 'two@b'];
    await begin();
    await leadTo('b');
    expect(shown).toEqual(['one@a', 'two@b']);
    await answer();
    service.setFocusedCard();
    service.triggerDeferredDiscovery();
    await wait(SECOND);
    expect(shown).toEqual(['one@a', 'two@b', 'one@a']);
    await answer();
    await wait(SECOND);
    expect(shown).toHaveLength(3);
  });

  it('does not come again when it has gone meanwhile', async () => {
    items.offer = ['one'];
    await begin();
    items.offer = [];
    await leadTo();
    expect(shown).toEqual(['one']);
  });

  it('comes again as it was when only the queue knows of it', async () => {
    service.queueEngage(ticket('door'));
    await begin();
    await leadTo();
    expect(shown).toEqual(['door', 'door']);
  });
});

it('waits for the screen to which an answer leads', async () => {
  items.offer = ['one', 'two'];
  await begin();
  await answer({ skipRediscovery: true });
  bus.emit(Events.ENGAGE_NAVIGATION_COMPLETED, { route: 'CardDetail' });
  expect(await service.nextEngage()).toMatchObject({ reason: 'navigation_in_progress' });
  bus.emit(Events.ENGAGE_NAVIGATION_COMPLETED, { route: 'OfferDetail' });
  expect(await service.nextEngage()).toMatchObject({ success: true, message: 'Zarbo props generated' });
});

it('holds no ticket back for the pop-ups before it', async () => {
  items.offer = ['1', '2', '3', '4', '5', '6', 'ticket'];
  await begin();
  for (let left = 5; left > 0; left -= 1) await answer();
  expect(shown.at(-1)).toBe('ticket');
});

it('leaves tickets alone that the person has closed without a look, and tells of the next one', async () => {
  items.offer = ['ticket'];
  await begin();
  await answer();
  bus.emit(Events.SYNC_MODEL_COMPLETED, { models: ['Offer'], success: true });
  await wait(SECOND);
  items.offer = ['ticket', 'ticket 2'];
  bus.emit(Events.SYNC_MODEL_COMPLETED, { models: ['Offer'], success: true });
  await wait(SECOND);
  expect(shown).toEqual(['ticket', 'ticket 2']);
});

describe('for developers', () => {
  it('says what a hold keeps back, and can end all holds', async () => {
    await begin();
    items.offer = ['one', 'two'];
    store.dispatch(lock('card:c'));
    expect(await service.getEngageStatus({ cardId: 'c' })).toMatchObject({ message: 'DND: true, Available: 1' });
    expect(await service.getEngageStatus({ userId: 'u', cardId: 'c' })).toMatchObject({ dndActive: false });
    for (let times = 0; times < 3; times += 1) {
      expect(await service.nextEngage({ cardId: 'c' })).toMatchObject({
        reason: 'DND_ACTIVE',
        context: { cardId: 'c' },
      });
    }
    expect(service.getHealth()).toMatchObject({ isHealthy: true, details: { dndLocks: 1, dndQueued: 2 } });
    service.forceUnlockAll();
    await wait(SECOND);
    expect([shown, service.getHealth().details]).toMatchObject([['one'], { dndQueued: 0, zarboShowTimestamps: 1 }]);
    expect(service.emergencyReset()).toMatchObject({ success: true });
    expect(service.getHealth().details).toMatchObject({ zarboShowTimestamps: 0, attemptedEngages: 0 });
  });

  it('shows nothing while it is stopped', async () => {
    await begin();
    service.stop();
    items.offer = ['one'];
    expect([service.isActive(), await service.nextEngage()]).toMatchObject([false, { reason: 'engage_inactive' }]);
    service.start();
    expect(await service.nextEngage()).toMatchObject({ success: true });
  });
});

it.each([
  ['dialog', { message: 'Hello' }, { object: 'engage', action: 'dialog', data: { message: 'Hello' } }],
  ['auth', { title: 'You?' }, { object: 'engage', action: 'auth', data: { title: 'You?' } }],
  ['applet', { uri: 'https://tea.test' }, { object: 'interact', action: 'bottommodal' }],
])('has an action show a queued %s', async (action, options, command) => {
  execute.mockResolvedValue({ success: true, uiActions: [], data: 'yes' });
  service.queueEngage({ engageId: 'q', object: 'engage', action, cardId: 'c', data: { options } });
  await begin();
  expect(execute.mock.calls).toMatchObject([[{ ...command, context: { cardId: 'c' } }]]);
  expect(service.isEngaging()).toBe(false);
});

it('ends a stored pop-up with its answer', async () => {
  items.action = ['stored'];
  await begin();
  expect(completed).toEqual([]);
  await answer();
  expect(completed).toEqual(['stored']);
});

it.each([
  ['was done', { success: true }, ['do']],
  ['was refused', { success: false, error: { code: 'NO', category: 'business' } }, ['do']],
])('settles a stored action that %s, and has its turn for others', async (_what, result, ended) => {
  execute.mockResolvedValue({ uiActions: [], ...result });
  items.action = ['do', 'stored'];
  await begin();
  expect([completed, shown]).toEqual([ended, ['stored']]);
});

it.each(['joined', 'declined'])('keeps an action for a card that the person lacks until it is %s', async (end) => {
  execute.mockResolvedValue({ success: true, uiActions: [], data: { deferred: true, masterId: 'm' } });
  items.action = ['do'];
  await begin();
  expect([completed, addPendingAction.mock.calls]).toMatchObject([[], [['m', { id: 'engage:do' }]]]);
  if (end === 'joined') await addPendingAction.mock.calls[0][1].replay();
  else bus.emit(Events.CARD_ZARBO_DECLINE, { masterId: 'm' });
  expect(completed).toEqual(['do']);
});
