import { confirmPerson } from '@/data/secure/confirmPerson';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import type { PaymentMethod } from '../methods';
import { alipay, atCounter, giftCard, googlePay, visa, voucher } from '../testing/playedMethods';
import { authorise, findQuestion } from './authorise';
import { scanStaffCode } from './staffCode';

jest.mock('@/data/secure/confirmPerson', () => ({ confirmPerson: jest.fn() }));
jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({ showSystemDialog: jest.fn() }));
jest.mock('./staffCode', () => ({ scanStaffCode: jest.fn(async () => ({ staffId: 'jo' })) }));

const paymentsOf = (methods: readonly PaymentMethod[]) => methods.map((method) => ({ method, amount: 10.1 }));
const guarded = giftCard(50, { authorize: 'biometric' });
const atTill = { ...atCounter, authorize: 'scan' } as const;
const onTrust = { ...atCounter, authorize: 'none' } as const;

it.each<[string, string, readonly PaymentMethod[]]>([
  ['biometric', 'a card that wants it', [{ ...visa, authorize: 'biometric' }]],
  ['none', 'one that doesn’t', [{ ...visa, authorize: 'none' }]],
  ['own', 'the phone’s wallet, whatever is set', [{ ...googlePay, authorize: 'biometric' }]],
  ['own', 'another app', [{ ...alipay, authorize: 'none' }]],
  ['dialog', 'money at the counter', [onTrust]],
  ['scan', 'money at the counter of a shop that wants a code', [atTill]],
  ['biometric', 'a voucher beside a balance that wants it', [voucher(5), guarded]],
  ['none', 'a voucher alone', [voucher(5, { authorize: 'none' })]],
  ['own', 'a balance beside the app that pays the rest', [guarded, alipay]],
])('asks by %s for %s', (question, _, methods) => {
  expect(findQuestion(paymentsOf(methods))).toBe(question);
});

const shop = { masterId: 'coffee', merchantIds: [], currency: 'SGD' };
const ask = (...methods: readonly PaymentMethod[]) => authorise(paymentsOf(methods), { decode: jest.fn() }, shop);

it('pays only after a yes', async () => {
  jest.mocked(confirmPerson).mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  expect([await ask(guarded), await ask(guarded)]).toEqual([null, {}]);
  // "Cancel", and what closes the dialog without an answer.
  for (const choice of [0, -1]) {
    jest.mocked(showSystemDialog).mockResolvedValueOnce(choice);
    expect(await ask(onTrust)).toBeNull();
  }
  jest.mocked(showSystemDialog).mockResolvedValueOnce(1);
  expect(await ask(onTrust)).toEqual({});
});

it('has the staff agree to what they take, not to what a balance pays', async () => {
  expect(await ask(voucher(10.1), atTill)).toEqual({ staffId: 'jo' });
  expect(scanStaffCode).toHaveBeenCalledWith(expect.anything(), { ...shop, amount: 10.1 });
});
