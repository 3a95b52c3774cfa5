import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import type { PaymentMethod } from '../methods';
import { alipay, atCounter, giftCard, googlePay, newCard, visa, voucher } from '../testing/playedMethods';
import { getDisplayLabel } from './displayLabel';

beforeAll(() => globalI18nManager.init());

it.each<[string, PaymentMethod]>([
  ['•••• 4242', visa],
  ['Card', newCard],
  ['Gift card', giftCard(5, { storedValueKind: 'giftcard' })],
  ['Balance', giftCard(5)],
  ['Voucher', voucher(5)],
  ['Alipay', alipay],
  ['Pay at the counter', atCounter],
  ['Google Pay', googlePay],
])('calls it "%s"', (label, method) => expect(getDisplayLabel(method, translate)).toBe(label));
