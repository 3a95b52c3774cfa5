import { AppError } from '@/core/errors/appError';
import { NETWORK, Service } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { settled } from '@/core/testing/until';
import { DND_ALL, lock, release, resetState, selectIsGloballyLocked } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { asWritten } from '../command/data';
import { done } from '../command/results';
import type { CommandHandler } from '../command/verb';
import { ActionRepositoryService } from '../stored/actionRepository';
import { commandsOf } from '../testing/commands';
import { openWallet, PERSON_ID, type TestWallet } from '../testing/wallet';
import { tell } from '../uiActions';
import { ActionService } from './actionService';

let wallet: TestWallet;
let actions: ActionService;
let actionRepository: ActionRepositoryService;
const redeem = jest.fn<ReturnType<CommandHandler>, Parameters<CommandHandler>>();
const open = jest.fn<ReturnType<CommandHandler>, Parameters<CommandHandler>>();

beforeEach(async () => {
  redeem.mockReset().mockImplementation((data) => done({ ...data }));
  open.mockReset().mockImplementation((data) => done({ ...data }));
  store.dispatch(resetState());
  wallet = await openWallet();
  const { services, bus: eventEmitter } = wallet;
  actionRepository = new ActionRepositoryService(wallet.database, eventEmitter, { getPersonId: () => PERSON_ID });
  const commands = commandsOf({ 'offer.redeem': redeem, 'web.open': open, 'remote.api': () => done() }, services);
  actions = new ActionService({ eventEmitter, actionRepository, commands, servicesOf: () => services });
});
afterEach(() => {
  actions.dispose();
  jest.restoreAllMocks();
});

/** Everything that is under way gets to where it waits for somebody else. */
const dataOf = (handler: typeof redeem) => handler.mock.calls.map(([data]) => asWritten(data));

describe('a command', () => {
  it('finds its card, and its texts are filled from that', async () => {
    wallet.addMaster('cafe', { tenant: { code: 'north' } });
    wallet.addCard('c1', 'cafe', { displayName: 'Anna B.' });
    const command = {
      object: 'offer',
      action: 'Redeem',
      data: { cardId: 'c1', name: '{{card.displayName}}, {{person.givenName}}' },
    };
    expect(await actions.execute(command)).toMatchObject({ success: true, data: { name: 'Anna B., Anna' } });
    expect(redeem.mock.calls[0]?.[1]).toMatchObject({
      context: { card: { id: 'c1' }, cardMaster: { id: 'cafe' }, tenantCode: 'north' },
    });
  });

  it('never gets a key to anything out of a record', async () => {
    const param = { sso: { uri: 'https://shop.test', credentials: { secret: 's3cret' } } };
    wallet.addMaster('cafe', { widgets: [{ id: 'w', key: 'shop', kind: 'web', param }] });
    wallet.addCard('c1', 'cafe');
    const text = '{{cardMaster.widgets.0.param.sso.uri}} {{cardMaster.widgets.0.param.sso.credentials.secret}}';
    await actions.execute({ object: 'offer', action: 'redeem', data: { cardId: 'c1', text } });
    expect(dataOf(redeem)[0]?.text).toBe('https://shop.test {{cardMaster.widgets.0.param.sso.credentials.secret}}');
  });

  it.each([
    { when: 'while the person is there', isSignedOut: false, dialogs: 1 },
    { when: 'after they have signed out', isSignedOut: true, dialogs: 0 },
  ])('shows what comes of it $when: $dialogs', async ({ isSignedOut, dialogs }) => {
    redeem.mockImplementationOnce(() => {
      if (isSignedOut) wallet.bus.emit(Events.AUTH_USER_LOGOUT, {});
      return { ...done(), uiActions: [tell('Done', 'For you')] };
    });
    await actions.start({ object: 'offer', action: 'redeem', data: {} });
    expect(wallet.heard(Events.UI_DIALOG_SHOW)).toHaveLength(dialogs);
  });

  it.each([
    ['without a verb', { object: 'offer', data: {} }],
    ['without data', { object: 'offer', action: 'redeem' }],
    ['for a widget of no card', { object: 'widget', action: 'to', data: {} }],
  ])('%s is refused', async (_name, command) => {
    await expect(actions.execute(command)).rejects.toMatchObject({ code: 'invalid' });
  });

  it('of an object that nobody knows fails in its answer', async () => {
    const result = await actions.execute({ object: 'teapot', action: 'boil', data: {} });
    expect(result).toMatchObject({ success: false, error: { code: 'validation_error' } });
    expect(wallet.heard(Events.ACTION_FAILED)).toHaveLength(1);
  });
});

describe('a chain', () => {
  it('hands each answer on, and ends at the first failure', async () => {
    wallet.addPlace('p', { name: 'Harbour' });
    redeem.mockReturnValueOnce({ success: true, data: {}, value: '{"code":"X1"}' });
    open.mockReturnValueOnce(done({ url: 'u' })).mockImplementationOnce(() => {
      throw new Error('No page');
    });
    const result = await actions.executeMultiple(
      [
        { object: 'offer', action: 'redeem', key: 'offer', data: {} },
        { object: 'web', action: 'open', data: { text: '{{offer.code}} {{place.name}}' } },
        { object: 'web', action: 'open', data: {} },
        { object: 'offer', action: 'redeem', data: {} },
      ],
      { context: { place: { id: 'p' } } },
    );
    expect(dataOf(open)[0]).toEqual({ text: 'X1 Harbour' });
    expect(result).toMatchObject({ success: false, error: { code: 'action_failed', message: 'No page' } });
    expect(redeem).toHaveBeenCalledTimes(1);
  });
});

it('ends a command that leads back to itself', async () => {
  const command = { object: 'offer', action: 'redeem', data: {} };
  redeem.mockImplementation((_data, run) => run.actions.executeMultiple([{ actions: [command] }]));
  const result = await actions.execute(command);
  expect(result).toMatchObject({ success: false, error: { message: 'Actions lead back to themselves' } });
});

describe('an unsigned command', () => {
  const step = { object: 'offer', action: 'redeem', data: {} };
  const bold = { ...step, context: { asker: {}, cardId: 'mine' } };
  const context = { asker: { open: 'code' } };
  const marks = () => redeem.mock.calls.map(([, { command }]) => command.context?.asker?.open);

  it('marks the steps of its chains, and what it runs itself', async () => {
    await actions.execute({ actions: [step, bold, { actions: [bold] }], context });
    open.mockImplementation((_data, run) => run.actions.executeMultiple([step, bold]));
    await actions.execute({ object: 'web', action: 'open', data: {}, context });
    expect(marks()).toEqual(['code', 'code', 'code', 'code', 'code']);
  });

  it('marks what is to run after it, whatever that is called', async () => {
    const data = { buttons: [{ text: 'Go', action: bold }], next: { later: { actions: [bold] } } };
    await actions.execute({ object: 'web', action: 'open', data, context });
    const [shown] = dataOf(open) as unknown as [typeof data];
    await actions.execute(shown.buttons[0]?.action ?? {});
    await actions.execute(shown.next.later);
    expect(marks()).toEqual(['code', 'code']);
  });

  it('is still one when it has waited for a card, or is tried again', async () => {
    wallet.addMaster('cafe');
    const data = { cardMasterIds: ['cafe'] };
    await actions.execute({ ...step, data, context, options: { deferOnFailure: true } });
    redeem.mockRejectedValueOnce(new AppError({ code: NETWORK.NETWORK_OFFLINE }));
    const { personId, masterId } = wallet.addCard('c1', 'cafe');
    wallet.bus.emit(Events.CARD_CREATED, { cardId: 'c1', personId, masterId });
    await settled();
    expect(await actions.processDeferredActions()).toBe(1);
    expect(marks()).toEqual(['code', 'code']);
  });
});

describe('an action that needs a card', () => {
  const command = { object: 'offer', action: 'redeem', data: { cardMasterIds: ['cafe'], card: '{{card.id}}' } };
  const heard = (event: string) => wallet.heard(event);
  const arrive = (id: string, fields?: object) => {
    const { personId, masterId, state } = wallet.addCard(id, 'cafe', { ...fields });
    wallet.bus.emit(Events.CARD_CREATED, { cardId: id, personId, masterId, state });
  };

  beforeEach(() => {
    wallet.addMaster('cafe');
    wallet.addMaster('other');
    wallet.addCard('mine', 'other');
  });

  it('runs for the card that it stands on, before any other of the brand', async () => {
    wallet.addCard('old', 'cafe', { createdAt: new Date(1) });
    wallet.addCard('new', 'cafe', { createdAt: new Date(2) });
    wallet.addCard('ended', 'cafe', { endTime: new Date(3) });
    await actions.execute({ ...command, context: { cardId: 'old' } });
    await actions.execute({ ...command, context: { cardId: 'mine' } });
    await actions.execute({ ...command, context: { cardId: 'ended' } });
    expect(dataOf(redeem).map(({ card }) => card)).toEqual(['old', 'new', 'new']);
  });

  it('gets a hidden one back', async () => {
    const card = wallet.addCard('hidden', 'cafe', { hiddenAt: new Date(1), visible: false });
    wallet.addCard('start', 'other');
    const result = await actions.execute({ ...command, context: { cardId: 'start' } });
    expect(result).toMatchObject({ success: true, data: { card: 'hidden' } });
    expect([card.hiddenAt, card.visible]).toEqual([null, true]);
    expect(heard(Events.CARD_RESTORED)).toMatchObject([{ cardId: 'hidden', masterId: 'cafe', personId: PERSON_ID }]);
  });

  it('waits for the person to join, and for the card to come to rest', async () => {
    const taps = await Promise.all([actions.execute(command), actions.execute(command)]);
    expect(taps[0]).toMatchObject({ success: true, data: { deferred: true, masterId: 'cafe' } });
    expect(wallet.services.cardService.requestCard).toHaveBeenCalledTimes(1);
    expect(heard(Events.CARD_ZARBO_ACCEPT)[0]).toMatchObject({
      cardId: 'cafe',
      masterId: 'cafe',
      personId: PERSON_ID,
      mode: 'add',
      trigger: 'offer.redeem_card_required',
    });

    store.dispatch(lock(DND_ALL));
    arrive('c1');
    await settled();
    expect(redeem).not.toHaveBeenCalled();

    redeem.mockImplementationOnce((data) => {
      expect(selectIsGloballyLocked(store.getState())).toBe(true);
      return {
        ...done(asWritten(data)),
        uiActions: [{ type: 'dialog', payload: { title: 'Done' }, priority: 'normal' }],
      };
    });
    store.dispatch(release(DND_ALL));
    await settled();
    expect(dataOf(redeem)).toEqual([{ cardMasterIds: ['cafe'], card: 'c1' }]);
    expect(heard(Events.UI_DIALOG_SHOW)).toEqual([{ title: 'Done' }]);
    expect(heard(Events.DND_RELEASED)).toEqual([{ dndContext: DND_ALL }]);
    expect(selectIsGloballyLocked(store.getState())).toBe(false);
  });

  it('takes the rest of its chain along', async () => {
    const inner = { actions: [command, { object: 'web', action: 'open', data: { url: '{{card.id}}' } }] };
    const steps = [
      { object: 'web', action: 'open', data: { url: 'first' } },
      inner,
      { object: 'web', action: 'open', data: { url: 'last' } },
    ];
    expect(await actions.executeMultiple(steps)).toMatchObject({ success: true, data: { deferred: true } });
    expect(dataOf(open)).toEqual([{ url: 'first' }]);
    arrive('c1');
    await settled();
    expect(redeem).toHaveBeenCalledTimes(1);
    expect(dataOf(open)).toEqual([{ url: 'first' }, { url: 'c1' }, { url: 'last' }]);
    // The person may have left what they scanned, so it opens no door any more.
    expect(open.mock.calls.map(([, { command: ran }]) => ran.context?.asker?.isKept)).toEqual([undefined, true, true]);
  });

  it('waits on while the card still has to be registered', async () => {
    const flow = { steps: ['register', 'done'], at: 0 };
    const card = wallet.addCard('c1', 'cafe', { flow });
    await actions.execute(command);
    expect(heard(Events.CARD_ZARBO_ACCEPT)[0]).toMatchObject({ cardId: 'c1', mode: 'complete' });
    wallet.bus.emit(Events.CARD_CREATED, { cardId: 'c1', personId: PERSON_ID, masterId: 'cafe' });
    await settled();
    expect(redeem).not.toHaveBeenCalled();
    await wallet.services.cardRepository.update(card.id, { when: { registered: new Date() } });
    wallet.bus.emit(Events.CARD_REGISTRATION_COMPLETE, { cardId: 'c1', masterId: 'cafe' });
    await settled();
    expect(redeem).toHaveBeenCalledTimes(1);
  });

  it('finds the card that was joined elsewhere', async () => {
    await actions.execute(command);
    wallet.addCard('c1', 'cafe');
    wallet.bus.emit(Events.SYNC_MODEL_COMPLETED, { models: ['Card'], success: true, duration: 1 });
    await settled();
    expect(redeem).toHaveBeenCalledTimes(1);
  });

  it.each([
    ['GiftCardScreen', { storedValue: { kind: 'giftcard' } }],
    ['CardJoinScreen', { features: { managed: true, pay2Join: true } }],
    ['CardAddScreen', { features: { managed: false } }],
  ])('leads to %s where cards are sold or added by hand', async (screen, fields) => {
    wallet.addMaster('cafe', fields);
    expect(await actions.execute(command)).toMatchObject({ data: { deferred: true } });
    expect(heard(Events.CARD_ZARBO_ACCEPT)).toEqual([]);
    expect(heard(Events.NAVIGATION_REQUESTED)).toMatchObject([
      { route: 'MainApp', params: { screen: 'Library', params: { screen, params: { masterId: 'cafe' } } } },
    ]);
  });

  it.each([
    ['the card that stands in the way', { cardId: 'old' }, ['navigate', 'dialog']],
    [
      'the card that the server names',
      { responseData: { error: { details: { cardIds: ['old'] } } } },
      ['navigate', 'dialog'],
    ],
    ['why there is none', {}, ['dialog']],
  ])('shows %s when the server refuses', async (_name, details, types) => {
    const refusal = new AppError({ code: Service.CARD.CARD_MAXIMUM_LIMIT, details });
    jest.mocked(wallet.services.cardService.requestCard).mockRejectedValueOnce(refusal);
    const result = await actions.execute(command);
    expect(result).toMatchObject({ success: false, error: { code: refusal.code } });
    expect(result.uiActions.map(({ type }) => type)).toEqual(types);
    arrive('c1');
    await settled();
    expect(redeem).not.toHaveBeenCalled();
  });

  it('runs for the card that the person got elsewhere, of which the refusal was the first news', async () => {
    jest.mocked(wallet.services.cardService.requestCard).mockImplementationOnce(async () => {
      wallet.addCard('c1', 'cafe');
      throw new AppError({ code: Service.CARD.CARD_MAXIMUM_LIMIT });
    });
    expect(await actions.execute(command)).toMatchObject({ success: true, data: { card: 'c1' } });
    expect([redeem.mock.calls.length, heard(Events.CARD_ZARBO_ACCEPT).length]).toEqual([1, 0]);
  });

  it('says at once that it needs the network, and keeps nothing', async () => {
    jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(false);
    expect(await actions.execute(command)).toMatchObject({ success: false, error: { code: 'network_required' } });
    expect(heard(Events.UI_NETWORK_REQUIRED)).toHaveLength(1);
    expect(wallet.services.cardService.requestCard).not.toHaveBeenCalled();
    arrive('c1');
    await settled();
    expect(redeem).not.toHaveBeenCalled();
  });

  it.each([
    ['the invitation is declined', () => wallet.bus.emit(Events.CARD_ZARBO_DECLINE, { masterId: 'cafe' })],
    ['the person signs out', () => wallet.bus.emit(Events.AUTH_USER_LOGOUT, {})],
    ['too much time has passed', () => jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_001)],
  ])('never runs when %s', async (_name, happen) => {
    await actions.execute(command);
    happen();
    arrive('c1');
    await settled();
    expect(redeem).not.toHaveBeenCalled();
  });

  it('opens nothing when the server answers after the sign-out', async () => {
    let answer = (): void => undefined;
    const late = new Promise<void>((resolve) => {
      answer = resolve;
    });
    jest.mocked(wallet.services.cardService.requestCard).mockReturnValueOnce(late);
    const result = actions.execute(command);
    await settled();
    wallet.signOut();
    wallet.bus.emit(Events.AUTH_USER_LOGOUT, {});
    answer();
    expect(await result).toMatchObject({ success: false, error: { code: 'cancelled' } });
    expect(heard(Events.CARD_ZARBO_ACCEPT)).toEqual([]);
  });
});

describe('a run that fails for want of the network', () => {
  const offline = new AppError({ code: NETWORK.NETWORK_OFFLINE, message: 'Offline' });
  const command = { object: 'offer', action: 'redeem', data: { id: 'o1' }, options: { deferOnFailure: true } };
  const stored = async () => (await actionRepository.find()).length;

  it('is tried again until it succeeds, and stored once', async () => {
    redeem.mockRejectedValueOnce(offline).mockRejectedValueOnce(offline);
    expect(await actions.execute(command)).toMatchObject({ success: false, error: { code: offline.code } });
    expect(await stored()).toBe(1);
    expect(await actions.processDeferredActions()).toBe(0);
    expect(await stored()).toBe(1);
    expect(await actions.processDeferredActions()).toBe(1);
    expect(await stored()).toBe(0);
    expect(dataOf(redeem)).toEqual([{ id: 'o1' }, { id: 'o1' }, { id: 'o1' }]);
    expect(redeem.mock.calls.map(([, { command: ran }]) => ran.context?.asker?.isKept)).toEqual([
      undefined,
      true,
      true,
    ]);
  });

  it('invites nobody to a card when it is tried again', async () => {
    wallet.addMaster('cafe');
    wallet.addCard('c1', 'cafe');
    redeem.mockRejectedValueOnce(offline);
    await actions.execute({ ...command, data: { cardMasterIds: ['cafe'] } });
    await wallet.services.cardRepository.update('c1', { deletedAt: new Date() });
    expect(await actions.processDeferredActions()).toBe(0);
    expect(wallet.services.cardService.requestCard).not.toHaveBeenCalled();
    expect(await stored()).toBe(1);
  });
});
