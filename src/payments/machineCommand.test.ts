import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID } from '@/actions/testing/wallet';
import { globalI18nManager } from '@/core/i18n/manager';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { MachinePayActionCommand } from './machineCommand';

jest.mock('@/shared/ui/overlays/showDialog', () => ({ showDialog: jest.fn() }));

const DATA = { machineId: 'UM-0417', machineType: 'vending', currency: 'SGD', holdAmount: 20, cardMasterIds: ['soup'] };
const METHODS = [
  { key: 'own', type: 'storedvalue', cardId: 'card' },
  { key: 'other', type: 'storedvalue', cardId: 'stranger' },
  { key: 'visa', type: 'card' },
  { key: 'off', type: 'voucher' },
];
const show = jest.fn();
const checkIn = jest.fn(async () => ({ success: true, errors: [] }));
const findByMachineId = jest.fn();

let command: MachinePayActionCommand;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  jest.clearAllMocks();
  show.mockResolvedValue({ status: 'success', result: { success: true } });
  findByMachineId.mockResolvedValue({ id: 'lane' });
  const wallet = await openWallet();
  wallet.addMaster('soup', { name: 'Soup' });
  wallet.addCard('card', 'soup', { personId: PERSON_ID });
  const services = {
    ...wallet.services,
    paymentService: { getAvailableMethods: async () => METHODS },
    paymentSheet: { show },
    placeRepository: { findByMachineId },
    spotSessionManager: { checkIn, getActiveSession: async () => undefined },
  };
  command = new MachinePayActionCommand(() => services as never);
});

const run = (more: object = {}) => runCommand(command, 'pay', { ...DATA, ...more });

it('holds the money at the machine’s place before its door opens', async () => {
  expect(await run()).toMatchObject({ success: true, data: { authorized: true, cardId: 'card' } });
  const [[{ order, config }]] = show.mock.calls;
  expect(order.payload).toMatchObject({
    options: { capture: false, skipItems: true },
    order: { totalPrice: 20, storeId: 'lane', items: [], fulfillment: { destination: { machineId: 'UM-0417' } } },
  });
  expect(config.availableMethods.map(({ key }: { key: string }) => key)).toEqual(['own', 'visa']);
  expect(showDialog).toHaveBeenCalledTimes(1);
});

it('offers no card where nobody knows the place that would hold it', async () => {
  findByMachineId.mockResolvedValue(null);
  await run();
  expect(show.mock.calls[0][0].config.availableMethods).toMatchObject([{ key: 'own' }]);
});

it.each([
  ['an old code', { endTime: '2020-01-01T00:00:00Z' }],
  ['a code without an amount', { holdAmount: 0 }],
  ['a code for nobody', { cardMasterIds: [] }],
])('holds nothing for %s', async (_, more) => {
  expect(await run(more)).toMatchObject({ success: false });
  expect(show).not.toHaveBeenCalled();
});

it('opens nothing for somebody who has left', async () => {
  show.mockResolvedValue({ status: 'cancelled' });
  expect(await run()).toMatchObject({ success: false, error: { message: 'User cancelled authorization' } });
  expect(showDialog).not.toHaveBeenCalled();
});
