import { sealed } from '@/actions/command/data';
import { Service } from '@/core/errors/codes';
import { setCodeScanner } from '@/forms/codeScanner';
import { scanStaffCode } from './staffCode';

const SHARE = { masterId: 'coffee', merchantIds: ['corner'], amount: 20, currency: 'SGD' };
const AGREED = { totalPrice: 20, currency: 'SGD', cardMasterIds: ['coffee'], auth: { staffId: 'jo' } };

async function scan({ isSealed = true, action = 'authorize', ...data }: Record<string, unknown>) {
  setCodeScanner({ mayOpen: async () => true, scan: async () => ({ value: 'code' }) } as never);
  const payload = { object: 'pay', action: String(action), data: sealed({ ...AGREED, ...data }) };
  const seal = isSealed ? { encrypted: true as const } : { encoded: true as const };
  return scanStaffCode({ decode: async () => ({ id: 'c1', params: {}, payload, ...seal }) }, SHARE);
}

it.each([
  ['for this brand', {}],
  ['for this shop', { cardMasterIds: ['tea'], merchantIds: ['corner'] }],
  ['for every shop', { cardMasterIds: [] }],
  ['for more than this', { totalPrice: 21 }],
])('takes the word of the staff %s', async (_, data) => {
  expect(await scan(data)).toEqual({ staffId: 'jo', intent: undefined });
});

it.each([
  ['anybody can have written', { isSealed: false }],
  ['is for something else', { action: 'request' }],
  ['is for another brand', { cardMasterIds: ['tea'] }],
  ['is for another shop', { cardMasterIds: [], merchantIds: ['harbour'] }],
  ['is for less', { totalPrice: 19.99 }],
  ['is for other money', { currency: 'MYR' }],
  ['names nobody', { auth: {} }],
])('refuses a code that %s', async (_, data) => {
  await expect(scan(data)).rejects.toMatchObject({ code: Service.PAYMENT.PAYMENT_NOT_AUTHORIZED });
});

it('asks nothing of who closes the scanner', async () => {
  setCodeScanner({ mayOpen: async () => true, scan: async () => null } as never);
  expect(await scanStaffCode({ decode: () => Promise.reject(new Error('unread')) }, SHARE)).toBeNull();
});
