import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { getSavedMethods, SavedMethods } from './savedMethods';

const card = (last4: string, provider = 'stripe', isDefault = false) => ({
  ...{ type: 'card', provider, lastFourDigits: last4, paymentMethodId: `pm_${last4}`, isDefault },
});

let saved: SavedMethods;
let heard: jest.Mock;
let stop: () => void;

beforeEach(() => {
  saved = new SavedMethods(bus);
  heard = jest.fn();
  stop = bus.on<string>(Events.PAYMENT_METHOD_ADDED, heard);
});
afterEach(async () => {
  stop();
  jest.restoreAllMocks();
  await SecureStorageService.deleteCredentials(SecurityDomain.PAYMENT, 'mira.methods');
});

const listed = async () =>
  (await getSavedMethods('mira')).map(({ lastFourDigits, isDefault }) => [lastFourDigits, isDefault]);

it('keeps cards that are added at once, and one that people pay with', async () => {
  const add = (method: ReturnType<typeof card>) => saved.add('mira', method, 'payment_sheet');
  await Promise.all([add(card('1111')), add(card('2222')), add(card('3333', 'mypay'))]);
  expect(await listed()).toEqual([
    ['1111', true],
    ['2222', false],
    ['3333', true],
  ]);
  await add(card('4444', 'stripe', true));
  const [first] = await getSavedMethods('mira', 'card', 'stripe');
  await saved.remove('mira', 'stripe', first?.id ?? '');
  expect(await listed()).toEqual([
    ['2222', false],
    ['4444', true],
    ['3333', true],
  ]);
  await expect(saved.remove('mira', 'stripe', 'x')).rejects.toThrow('Payment method not found: x');
});

it('changes a card, and tells those who show it', async () => {
  const { id } = await saved.add('mira', card('1111'), 'payment_sheet');
  const told = jest.fn();
  const release = bus.on<string>(Events.PAYMENT_METHOD_UPDATED, told);
  await saved.update('mira', 'stripe', id, { expiryMonth: 7, expiryYear: 2030 });
  expect(await getSavedMethods('mira')).toMatchObject([{ id, lastFourDigits: '1111', expiryYear: 2030 }]);
  expect(told.mock.calls[0]).toMatchObject([{ method: 'card', details: { last4: '1111', expiry: '7/2030' } }]);
  await expect(saved.update('mira', 'stripe', 'x', {})).rejects.toThrow('Payment method not found: x');
  release();
});

it.each(['getCredentials', 'setPaymentCredential'] as const)(
  'loses no card and announces none when %s fails',
  async (operation) => {
    await saved.add('mira', card('1111'), 'payment_sheet');
    heard.mockClear();
    const failure = { success: false, error: 'The store is locked' };
    const broken = jest.spyOn(SecureStorageService, operation).mockResolvedValue(failure);
    await expect(saved.add('mira', card('2222'), 'payment_sheet')).rejects.toMatchObject({
      code: 'payment_method_unavailable',
    });
    broken.mockRestore();
    expect([await listed(), heard.mock.calls]).toEqual([[['1111', true]], []]);
  },
);
