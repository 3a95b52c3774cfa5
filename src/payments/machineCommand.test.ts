import { type Asker, SCANNED_WORD } from '@/actions/asker';
import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { MachinePayActionCommand } from './machineCommand';

const DATA = { machineId: 'UM-0417', machineType: 'vending', currency: 'SGD', holdAmount: 20, cardMasterIds: ['soup'] };
const balance = { key: 'own', type: 'storedvalue', cardId: 'card', amount: 30 };
const METHODS = [
  balance,
  { key: 'other', type: 'storedvalue', cardId: 'stranger' },
  { key: 'visa', type: 'card' },
  { key: 'off', type: 'voucher' },
  { key: 'elsewhere', type: 'paynow' },
];
const hold = jest.fn();
const checkIn = jest.fn(async () => ({ success: true, errors: [] }));
const findByMachineId = jest.fn();
const getAvailableMethods = jest.fn();
const getUser = jest.fn();

let command: MachinePayActionCommand;
let wallet: TestWallet;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  jest.clearAllMocks();
  hold.mockResolvedValue('opened');
  findByMachineId.mockResolvedValue({ id: 'lane' });
  getAvailableMethods.mockResolvedValue(METHODS);
  getUser.mockReturnValue(true);
  wallet = await openWallet();
  wallet.addMaster('soup', { name: 'Soup' });
  wallet.addCard('card', 'soup', { personId: PERSON_ID });
  const services = {
    ...wallet.services,
    paymentService: { getAvailableMethods },
    paymentSheet: { hold },
    placeRepository: { ...wallet.services.placeRepository, findByMachineId },
    settingsService: { getUser },
    spotSessionManager: { checkIn, getActiveSession: async () => undefined },
  };
  command = new MachinePayActionCommand(() => services as never);
});

const run = (more: object = {}, context?: object) => runCommand(command, 'pay', { ...DATA, ...more }, context);
const keysOffered = () => hold.mock.calls[0][0].methods.map(({ key }: { key: string }) => key);

it('holds the money at the machine’s place before its door opens', async () => {
  expect(await run()).toMatchObject({ success: true, data: { authorized: true, cardId: 'card' } });
  expect(hold.mock.calls).toMatchObject([
    [{ machine: { id: 'UM-0417', type: 'vending' }, amount: 20, placeId: 'lane', mustConfirm: true, isFast: false }],
  ]);
  expect(keysOffered()).toEqual(['own', 'visa']);
});

it('holds nothing for a fridge that names no amount', async () => {
  await run({ machineType: 'smartfridge', holdAmount: undefined });
  expect(hold.mock.calls).toMatchObject([[{ amount: 0 }]]);
});

it('offers no card where nobody knows the place that would hold it', async () => {
  findByMachineId.mockResolvedValue(null);
  await run();
  expect(keysOffered()).toEqual(['own']);
});

it('shows an empty balance where the machine takes balances, and else refuses', async () => {
  getAvailableMethods.mockResolvedValue([]);
  const storedValue = { balance: 0, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
  wallet.addCard('empty', 'soup', { personId: PERSON_ID, storedValue });
  const named = { cardId: 'empty' };
  expect(await run({ ...named, paymentMethods: ['card'] })).toMatchObject({ success: false });
  expect(hold).not.toHaveBeenCalled();
  await run(named);
  expect(keysOffered()).toEqual(['empty']);
});

const QUIET = { options: { biometric: false } };
it.each<{ what: string; more: object; from: Asker; isFast: boolean; mustConfirm: boolean }>([
  { what: 'a code that the server knows', more: QUIET, from: SCANNED_WORD, isFast: true, mustConfirm: false },
  { what: 'one that says nothing of it', more: {}, from: SCANNED_WORD, isFast: false, mustConfirm: true },
  { what: 'a code of anybody', more: QUIET, from: { open: 'code' }, isFast: false, mustConfirm: true },
  { what: 'a brand’s page', more: QUIET, from: { page: 'soup' }, isFast: false, mustConfirm: true },
  { what: 'an action that waited', more: QUIET, from: { isKept: true }, isFast: false, mustConfirm: true },
])('asks as much as it should for $what', async ({ more, from, isFast, mustConfirm }) => {
  getAvailableMethods.mockResolvedValue([balance, { key: 'new', type: 'card', requiresSetup: true }]);
  await run(more, { asker: from });
  expect(hold.mock.calls).toMatchObject([[{ isFast, mustConfirm }]]);
});

it('names and books the card that pays where nobody chooses one', async () => {
  wallet.addMaster('noodles', { name: 'Noodles' });
  wallet.addCard('rich', 'noodles', { personId: PERSON_ID });
  const rich = { key: 'rich', type: 'storedvalue', cardId: 'rich', amount: 50 };
  getAvailableMethods.mockResolvedValue([{ ...balance, amount: 5 }, rich]);
  const both = { ...QUIET, cardMasterIds: ['soup', 'noodles'] };
  expect(await run(both, { asker: SCANNED_WORD })).toMatchObject({ data: { cardId: 'rich', fastTrack: true } });
  expect(hold.mock.calls).toMatchObject([
    [{ cardId: 'rich', masterId: 'noodles', payee: 'Noodles', methods: [{ key: 'rich' }] }],
  ]);
});

it('asks whoever follows a link whether they are there, and not where the link says that it is', async () => {
  wallet.addPlace('lane', { name: 'Soup Lane' });
  const spot = { placeId: wallet.addPlace('here', { name: 'Around the corner' }).id };
  wallet.bus.on<string>(Events.UI_DIALOG_SHOW, (request) =>
    (request as { onResult(answer: object): void }).onResult({ dismissed: true }),
  );
  expect(await run({ spot }, { asker: { open: 'link' } })).toMatchObject({ error: { code: 'cancelled' } });
  expect(wallet.heard(Events.UI_DIALOG_SHOW)).toMatchObject([{ title: 'Are you at Soup Lane?' }]);
  expect(hold).not.toHaveBeenCalled();
});

it('holds once for a code that is read twice', async () => {
  await Promise.all([run(), run()]);
  expect(hold).toHaveBeenCalledTimes(1);
});

it.each([
  ['an old code', { endTime: '2020-01-01T00:00:00Z' }],
  ['one that counts its time', { endTime: 1_577_836_800_000 }],
  ['a code that owes something', { holdAmount: -5 }],
  ['a code whose amount can’t be read', { holdAmount: 'twenty' }],
  ['a code for nobody', { cardMasterIds: [] }],
])('holds nothing for %s', async (_, more) => {
  expect(await run(more)).toMatchObject({ success: false });
  expect(hold).not.toHaveBeenCalled();
});

it.each([
  ['cancelled', 'User cancelled authorization'],
  ['topUp', 'top_up_required'],
])('tells the action when the door stays shut: %s', async (outcome, message) => {
  hold.mockResolvedValue(outcome);
  expect(await run()).toMatchObject({ success: false, error: { message } });
});
