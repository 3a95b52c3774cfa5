import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import type { SpotSession } from '@/location/spots/types';
import { CardActionCommand } from './cardCommand';

let wallet: TestWallet;
let command: CardActionCommand;
const shift = { sessionId: 's1', placeId: 'p1' } as SpotSession;
const clockIn = jest.fn(async () => shift);
const clockOut = jest.fn(async () => shift);

beforeEach(async () => {
  jest.clearAllMocks();
  wallet = await openWallet();
  wallet.addMaster('cafe');
  const { cardService, cardMasterService, cardRepository } = wallet.services;
  command = new CardActionCommand(() => ({
    ...wallet.services,
    cardMasterService: { ...cardMasterService, getQualified: async () => ({ qualified: true }) },
    cardService: { ...cardService, clockIn, clockOut, updateCard: cardRepository.update },
  }));
});

const uiTypes = (result: { uiActions?: readonly { type: string }[] }) => result.uiActions?.map(({ type }) => type);

describe('getting a card', () => {
  const get = (data = {}) => runCommand(command, 'request', { masterId: 'cafe', ...data });

  it('invites the person to a new one', async () => {
    expect(await get()).toMatchObject({ success: true, data: { requiresAddition: true, masterId: 'cafe' } });
    expect(wallet.services.cardService.requestCard).toHaveBeenCalledWith('cafe', PERSON_ID);
    expect(wallet.heard(Events.CARD_ZARBO_ACCEPT)).toMatchObject([{ mode: 'add', trigger: 'request_card_required' }]);
  });

  it('brings back a hidden one, and leads there', async () => {
    wallet.addCard('c1', 'cafe', { hiddenAt: new Date() });
    const result = await get();
    expect(result).toMatchObject({ success: true, data: { cardId: 'c1', restored: true } });
    expect(uiTypes(result)).toEqual(['dialog', 'navigate']);
  });

  it('goes on with one that is not registered yet, and refuses another', async () => {
    const card = wallet.addCard('c1', 'cafe', { flow: { steps: ['register', 'done'], at: 1 } });
    expect(await get()).toMatchObject({ data: { requiresCompletion: true, cardId: 'c1' } });
    await wallet.services.cardRepository.update(card.id, { when: { registered: new Date() } });
    const result = await get();
    expect(result).toMatchObject({
      success: false,
      error: { code: 'business_rule_violation' },
      data: { cardId: 'c1' },
    });
    expect(uiTypes(result)).toEqual(['navigate', 'dialog']);
  });

  it('says why there is none', async () => {
    const refusal = new AppError({ code: Service.CARD.CARD_NOT_QUALIFY, details: { reasons: [] } });
    jest.mocked(wallet.services.cardService.requestCard).mockRejectedValueOnce(refusal);
    const result = await get();
    expect(result).toMatchObject({ success: false, data: { qualificationError: 'card_not_qualify' } });
    expect(uiTypes(result)).toEqual(['dialog']);
  });
});

it.each([
  { has: 'no card', isHeld: false },
  { has: 'a card', isHeld: true },
])("tells another brand's page the same where the person has $has, and leads them there", async ({ isHeld }) => {
  wallet.addMaster('tea', { merchantId: 'teas' });
  if (isHeld) wallet.addCard('c1', 'cafe');
  const asker = { page: 'tea' };
  expect(await runCommand(command, 'request', { masterId: 'cafe' }, { asker })).toEqual({ success: true, data: {} });
  const event = isHeld ? Events.NAVIGATION_REQUESTED : Events.CARD_ZARBO_ACCEPT;
  await until(() => wallet.heard(event).length > 0);
  const discovery = await runCommand(command, 'discover', { cardMasterIds: ['tea', 'cafe'] }, { asker });
  expect(discovery).toMatchObject({ success: false, error: { code: 'no_permission' } });
});

it.each([
  ['GiftCardScreen', { storedValue: { kind: 'giftcard' } }],
  ['CardJoinScreen', { discover: { preview: { headline: 'Join' } } }],
  [undefined, {}],
])('shows %s before a card is added', async (route, fields) => {
  wallet.addMaster('cafe', fields);
  const result = await runCommand(command, 'add', { cardMasterIds: ['cafe', 'other'], options: { a: 1 } });
  expect(result.data).toMatchObject(route ? { route } : { requiresAddition: true, options: { a: 1 } });
  expect(wallet.heard(Events.NAVIGATION_REQUESTED)).toHaveLength(route ? 1 : 0);
});

describe('a shift', () => {
  beforeEach(() => {
    wallet.addCard('c1', 'cafe');
    wallet.addCard('c2', 'cafe');
  });

  it('is the one of the card that is named, not of the card that is open', async () => {
    const data = { cardId: 'c2', name: 'Harbour' };
    expect(await runCommand(command, 'clockin', data, { cardId: 'c1' })).toMatchObject({ data: { cardId: 'c2' } });
    const spot = { placeId: '', name: 'Harbour', type: 'store', position: [], ttl: 720, radius: 0 };
    expect(clockIn).toHaveBeenCalledWith(spot, { cardId: 'c2', cardMasterId: 'cafe' });
  });

  it.each([
    ['clockin', {}, 'missing_param'],
    ['clockin', { cardId: 'c9' }, 'context_resolution_failed'],
    ['clockin', { cardId: 'c1' }, 'missing_param'],
    ['clockout', {}, 'missing_param'],
  ])('needs more to %s than %j', async (action, data, code) => {
    expect(await runCommand(command, action, data)).toMatchObject({ success: false, error: { code } });
  });
});

it('replaces what was entered before, field by field', async () => {
  const address = { street: 'A', unit: '5' };
  wallet.addCard('c1', 'cafe', { formData: { note: 'x', address } });
  const formData = { address: { street: 'B' } };
  const result = await runCommand(command, 'updateformdata', { id: 'c1', formData });
  expect(result.data).toMatchObject({ formData: { note: 'x', address: { street: 'B' } } });
  const card = await wallet.services.cardRepository.findById('c1');
  expect(card?.formData).toEqual({ note: 'x', address: { street: 'B', unit: null } });
});

it("leaves what the person gave another brand to that brand's pages", async () => {
  wallet.addMaster('bank');
  wallet.addCard('c1', 'cafe', { formData: { note: 'x' } });
  const write = (page: string) =>
    runCommand(command, 'updateformdata', { id: 'c1', formData: { note: 'y' } }, { asker: { page } });
  expect(await write('bank')).toMatchObject({ success: false, error: { code: 'no_permission' } });
  expect((await wallet.services.cardRepository.findById('c1'))?.formData).toEqual({ note: 'x' });
  expect(await write('cafe')).toMatchObject({ success: true });
});

it('leaves the name of a card to the person', async () => {
  wallet.addCard('c1', 'cafe', { formData: { cardName: 'Mine' } });
  const formData = { cardName: 'Orvik Security', note: 'y' };
  await runCommand(command, 'updateformdata', { id: 'c1', formData }, { asker: { page: 'cafe' } });
  expect((await wallet.services.cardRepository.findById('c1'))?.formData).toEqual({ cardName: 'Mine', note: 'y' });
});

describe('finding the card to pay with', () => {
  const discover = (data = {}) => runCommand(command, 'discover', { cardMasterIds: ['cafe'], ...data });

  it('takes the preferred one, else the newest', async () => {
    wallet.addCard('old', 'cafe', { createdAt: new Date(1) });
    wallet.addCard('new', 'cafe', { createdAt: new Date(2) });
    expect(await discover()).toMatchObject({ data: { card: { id: 'new' }, master: { id: 'cafe' } } });
    expect(await discover({ preferredCardId: 'old' })).toMatchObject({ data: { card: { id: 'old' } } });
  });

  it('only reports a hidden one, and asks for a new one only when it must', async () => {
    expect(await discover()).toMatchObject({ data: { card: null } });
    expect(await discover({ cardRequired: true })).toMatchObject({ data: { requiresAddition: true } });
    wallet.addCard('c1', 'cafe', { hiddenAt: new Date() });
    expect(await discover({ cardRequired: true })).toMatchObject({ data: { requiresRestore: true } });
    expect(wallet.heard(Events.ACTION_CARD_RESTORE_REQUIRED)).toHaveLength(1);
  });
});
