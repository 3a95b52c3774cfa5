import { type Asker, isScanned, LED_WORD, SCANNED_WORD } from '@/actions/asker';
import { textIn } from '@/actions/command/data';
import { done } from '@/actions/command/results';
import type { CommandHandler } from '@/actions/command/verb';
import { ActionService } from '@/actions/service/actionService';
import { ActionRepositoryService } from '@/actions/stored/actionRepository';
import { commandsOf } from '@/actions/testing/commands';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { AppError } from '@/core/errors/appError';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import type { SpotSession } from '@/location/spots/types';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { ApiFailure } from '../../tools/backend/http/failure';
import type { CodeOrigin } from './ownCode/services';
import { createOrvikCodeService, type OrvikCodeService } from './ownCodeService';
import { encodePayload } from './ownCodes';

const HOST = 'https://code.orvik.example';
const redeem = jest.fn<ReturnType<CommandHandler>, Parameters<CommandHandler>>();
const getQualified = jest.fn();
const getActiveSession = jest.fn();

let wallet: TestWallet;
let remote: TestRemote;
let actions: ActionService;
let codes: OrvikCodeService;
/** What the server has behind each id; a text is the code of its refusal. */
let definitions: Record<string, PlainObject | string>;
let intents: Record<string, PlainObject>;

beforeEach(async () => {
  redeem.mockReset().mockImplementation((data) => done({ ...data }));
  getQualified.mockReset().mockResolvedValue({ qualified: true, reasons: [], existing: { cardIds: [] } });
  getActiveSession.mockReset().mockResolvedValue(undefined);
  definitions = {};
  intents = {};
  const answer = (answers: Record<string, PlainObject | string>) => (call: { requiredText(name: string): string }) => {
    const found = answers[call.requiredText('id')] ?? 'action_not_found';
    if (typeof found === 'string') throw new ApiFailure(409, found);
    return found;
  };
  remote = await startTestRemote({
    handlers: { 'Actions.get': answer(definitions), 'Actions.intent': answer(intents) },
  });
  wallet = await openWallet();
  const { services, bus } = wallet;
  const actionRepository = new ActionRepositoryService(wallet.database, bus, { getPersonId: () => PERSON_ID });
  const commands = commandsOf({ 'offer.redeem': redeem }, services);
  actions = new ActionService({ eventEmitter: bus, actionRepository, commands, servicesOf: () => services });
  codes = createOrvikCodeService(bus, actions, {
    ...services,
    cardMasterService: { ...services.cardMasterService, getQualified },
    spotSessionManager: { getActiveSession },
  });
  await SecureStorageService.storeCredentials(SecurityDomain.APP, 'orvik', { orvikcode: { key: 'a key' } });
});
afterEach(() => actions.dispose());

const ofOffer = (data: PlainObject = {}) => ({ object: 'offer', action: 'redeem', data });
const link = (payload: object) => `${HOST}/offer?q=${encodePayload(payload)}`;
const requests = (name: string) => remote.backend.received(name).map(({ fields }) => fields);

describe('reading', () => {
  it('makes links that only the product can make, and reads them', async () => {
    const made = await codes.encode({ ...ofOffer({ name: 'Tee & mehr' }), id: 'pot' });
    expect(made).toMatch(/^https:\/\/code\.orvik\.example\/pot\?p=[\w-]+%3A[\w-]+$/);
    const both = `${made}&q=${encodePayload(ofOffer())}&shelf=4`;
    expect(await codes.decode(both)).toMatchObject({
      id: 'pot',
      encrypted: true,
      payload: ofOffer({ name: 'Tee & mehr' }),
      params: { shelf: '4' },
    });
  });

  it('says at once that it needs the network', async () => {
    jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValueOnce(false);
    await expect(codes.decode(`${HOST}/pot`)).rejects.toMatchObject({ code: 'network_offline' });
    expect(requests('Actions.intent')).toEqual([]);
  });

  it('asks the server once for a code that only has an id', async () => {
    intents.pot = ofOffer({ id: 1 });
    const ofShelf = { remote: true, payload: ofOffer({ id: 1 }) };
    expect(await codes.decode(`${HOST}/pot?shelf=4`)).toMatchObject(ofShelf);
    expect(await codes.decode(`${HOST}/pot`)).toMatchObject({ remote: true });
    expect(await codes.decode(`${HOST}/pot`)).toMatchObject({ cached: true, payload: ofOffer({ id: 1 }) });
    // What the server makes of a shelf is no answer for another one.
    expect(await codes.decode(`${HOST}/pot?shelf=5`)).toMatchObject(ofShelf);
    const asked = [{ shelf: '4' }, {}, { shelf: '5' }].map((data) => expect.objectContaining({ id: 'pot', data }));
    expect(requests('Actions.intent')).toEqual(asked);
  });

  it('asks again when the answer has expired', async () => {
    intents.pot = { ...ofOffer(), ttl: -1 };
    await codes.decode(`${HOST}/pot`);
    expect(await codes.decode(`${HOST}/pot`)).toMatchObject({ remote: true });
  });

  it('learns what a code is for without using it', async () => {
    definitions.pot = ofOffer({ cardRequired: true });
    expect(await codes.decodeDefinition(`${HOST}/pot?o=token`)).toMatchObject({ remote: true, id: 'pot' });
    expect(requests('Actions.intent')).toHaveLength(0);
  });

  it.each([
    { what: 'no link', text: 'table 12', code: 'unknown_generic' },
    { what: 'neither id nor payload', text: `${HOST}/?x=1`, code: 'unknown_generic' },
    { what: 'an unknown id', text: `${HOST}/nothing?o=1`, code: 'action_not_found' },
  ])('fails for $what, and says so', async ({ text, code }) => {
    await expect(codes.decode(text)).rejects.toMatchObject({ code });
    expect(wallet.heard(Events.ORVIKCODE_DECODE_FAILURE)).toEqual([
      expect.objectContaining({ reason: 'AppError', qrcode: text }),
    ]);
  });

  it.each([
    { rule: { startTime: '2999-01-01' }, code: 'orvikcode_invalid_period' },
    { rule: { endTime: 1000 }, code: 'orvikcode_invalid_period' },
    { rule: { minAppVersion: '999.0.0' }, code: 'app_upgrade_required' },
  ])('reads a code with $rule, and runs none', async ({ rule, code }) => {
    const text = link({ ...ofOffer(), ...rule });
    expect((await codes.decode(text)).payload.object).toBe('offer');
    expect(await codes.validate(text)).toBe(false);
    await expect(codes.handle(text)).rejects.toMatchObject({ code });
    expect(wallet.heard(Events.SCAN_ERROR)).toHaveLength(1);
    expect(redeem).not.toHaveBeenCalled();
  });

  it('takes a code whose least version nobody can read', async () => {
    expect(await codes.validate(link({ ...ofOffer(), minAppVersion: 'next' }))).toBe(true);
  });
});

describe('running', () => {
  const CAFE = { id: 'c1', masterId: 'cafe' };
  beforeEach(() => {
    for (const id of ['cafe', 'gym'])
      wallet.addMaster(id, { features: { managed: true }, discover: { enabled: true } });
    wallet.addCard('c1', 'cafe');
  });

  it.each([
    { code: 'no program', payload: ofOffer(), runsWith: 'c1' },
    { code: 'its program', payload: ofOffer({ cardMasterIds: ['cafe'] }), runsWith: 'c1' },
    { code: 'another program', payload: ofOffer({ cardMasterIds: ['gym'] }), runsWith: 'g1' },
    {
      code: 'another program beside the command',
      payload: { ...ofOffer(), cardRequired: true, cardMasters: ['gym'] },
      runsWith: 'g1',
    },
    { code: 'a card', payload: ofOffer({ cardId: 'g1' }), runsWith: 'g1' },
  ])('uses the card from which a code of $code was scanned, if it is meant', async ({ payload, runsWith }) => {
    wallet.addCard('g1', 'gym');
    expect(await codes.handle(link(payload), { cardContext: CAFE })).toBe(true);
    const [data, run] = redeem.mock.calls[0] ?? [];
    expect(run?.context.card?.id).toBe(runsWith);
    expect(textIn(data, 'cardId') ?? runsWith).toBe(runsWith);
  });

  it('tells the server where the person sits, not only what the widget calls the place', async () => {
    const spot = { id: 's1', placeId: 'p1', name: 'Table 12' };
    getActiveSession.mockResolvedValue({ spot } as SpotSession);
    intents.pot = ofOffer({ at: '{{spot.placeId}}' });
    await codes.handle(`${HOST}/pot`, { cardContext: CAFE, spotContext: { name: 'Café' } });
    expect(textIn(redeem.mock.calls[0]?.[0], 'at')).toBe('p1');
  });

  it('says on which word a command runs', async () => {
    const seen = jest.spyOn(actions, 'execute');
    const [open, sealed, known] = [link(ofOffer()), await codes.encode(ofOffer()), `${HOST}/pot`];
    intents.pot = ofOffer();
    definitions.printed = ofOffer({ name: 'Pot', ids: [1, 2] });
    const print = (data: object) => codes.encode(ofOffer({ ids: [1, 2], ...data }), 'printed');
    const [printed, changed] = [await print({ name: 'Pot' }), await print({ name: 'All pots' })];
    const onCard = { ...ofOffer({ ids: [1, 2], name: 'Pot' }), cardRequired: true, cardMasters: ['cafe'] };
    const onOtherCard = await codes.encode(onCard, 'printed');
    const forOtherCard = await codes.encode({ ...onCard, cardRequired: false }, 'printed');
    const handle = async (code: string, origin: CodeOrigin) => {
      await codes.handle(code, origin);
      return Reflect.get(seen.mock.lastCall?.[0] ?? {}, 'context').asker;
    };
    // A page that hands on a code says nothing more by it than by itself.
    const asker = { page: 'cafe' };
    const cases: Array<[string, CodeOrigin, Asker | undefined]> = [
      [open, { way: 'scan' }, { open: 'code' }],
      [open, { way: 'link' }, { open: 'link' }],
      [open, { way: 'scan', asker }, { open: 'code', ...asker }],
      [sealed, { way: 'scan' }, { open: 'code' }],
      [sealed, { way: 'link' }, { open: 'link' }],
      [sealed, { way: 'scan', asker }, { open: 'code', ...asker }],
      // Its key lies in every copy of the app, so the seal alone says nothing.
      [printed, { way: 'scan' }, SCANNED_WORD],
      [printed, { way: 'link' }, LED_WORD],
      [changed, { way: 'scan' }, { open: 'code' }],
      [onOtherCard, { way: 'scan' }, { open: 'code' }],
      [forOtherCard, { way: 'scan' }, { open: 'code' }],
      [known, { way: 'scan' }, SCANNED_WORD],
      [known, { way: 'link' }, LED_WORD],
      [known, { way: 'scan', asker }, asker],
    ];
    for (const [code, origin, expected] of cases) {
      const word = await handle(code, origin);
      expect([origin, word, isScanned(word ?? {})]).toEqual([origin, expected, isScanned(expected ?? {})]);
    }
    const read = async (code: string) => codes.readCommand({ decoded: await codes.decode(code) });
    expect(await read(open)).toMatchObject({ object: 'offer', context: { asker: { open: 'code' } } });
    expect((await read(printed))?.context.asker).toBe(SCANNED_WORD);
  });

  it('answers false for a command that fails, and shows what it wants to say', async () => {
    const uiActions = [{ type: 'dialog', payload: { title: 'Sold out' }, priority: 'high' }] as const;
    redeem.mockReturnValue({ success: false, uiActions });
    expect(await codes.handle(link(ofOffer()))).toBe(false);
    expect(wallet.heard(Events.UI_DIALOG_SHOW)).toEqual([{ title: 'Sold out' }]);
  });
});

describe('a code that works once', () => {
  const text = `${HOST}/pot?o=token`;
  beforeEach(() => {
    definitions.pot = ofOffer({ cardRequired: true, cardMasterIds: ['cafe'] });
    intents.pot = ofOffer({ name: 'Second pot' });
    wallet.addMaster('cafe', { features: { managed: true }, discover: { enabled: true } });
  });

  it('is spent for the card that it needs', async () => {
    wallet.addCard('c1', 'cafe');
    expect(await codes.handle(text)).toBe(true);
    expect(requests('Actions.intent')).toEqual([{ id: 'pot', cardId: 'c1', data: { o: 'token', card: { id: 'c1' } } }]);
    expect(redeem.mock.calls[0]?.[0]).toMatchObject({ name: 'Second pot' });
  });

  it('waits for the card, and is spent once the person has it', async () => {
    expect(await codes.handle(text)).toBe(true);
    expect(await codes.handle(text)).toBe(true);
    expect(wallet.heard(Events.CARD_REGISTRATION_REQUESTED)[0]).toMatchObject({ masterId: 'cafe', mode: 'add' });
    expect(requests('Actions.intent')).toHaveLength(0);
    wallet.addCard('new', 'cafe');
    wallet.bus.emit(Events.CARD_CREATED, { cardId: 'new', masterId: 'cafe', personId: PERSON_ID });
    await until(() => redeem.mock.calls.length > 0);
    expect(requests('Actions.intent')).toEqual([expect.objectContaining({ cardId: 'new' })]);
  });

  it.each([true, 'true'])('invites nobody to join who can not use it here: %j', async (is) => {
    definitions.pot = ofOffer({ cardRequired: is, contextRequired: is, cardMasterIds: ['cafe'] });
    await expect(codes.handle(text)).rejects.toMatchObject({ code: 'context_required' });
    expect(wallet.heard(Events.CARD_REGISTRATION_REQUESTED)).toHaveLength(0);
    await codes.handle(text, { spotContext: { placeId: 'p1' } });
    expect(wallet.heard(Events.CARD_REGISTRATION_REQUESTED)).toHaveLength(1);
  });

  it.each([
    { existing: ['other'], code: 'card_maximum_limit' },
    { existing: [], code: 'card_not_qualify' },
  ])('fails with $code for somebody with the cards $existing', async ({ existing, code }) => {
    getQualified.mockResolvedValue({ qualified: false, reasons: ['full'], existing: { cardIds: existing } });
    await expect(codes.handle(text)).rejects.toMatchObject({ code });
  });

  it('asks nothing of somebody who has signed out meanwhile', async () => {
    getQualified.mockImplementation(async () => {
      wallet.signOut();
      return { qualified: true, reasons: [], existing: { cardIds: [] } };
    });
    await expect(codes.handle(text)).rejects.toBeInstanceOf(AppError);
    expect(wallet.heard(Events.CARD_REGISTRATION_REQUESTED)).toHaveLength(0);
  });
});
