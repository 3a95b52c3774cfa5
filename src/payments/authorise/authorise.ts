/** What a person is asked between the press on "pay" and the payment. */
import { translate } from '@/core/i18n/translate';
import { roundToCurrency } from '@/core/money/money';
import { type Confirmation, confirmPerson } from '@/data/secure/confirmPerson';
import {
  isNativePayMethod,
  isPartial,
  PaymentMethodType,
  requiresAuthorization,
  resolveAuthorizationType,
} from '@/settings/capabilities/paymentMethods';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import type { PaymentMethod } from '../methods';
import { primaryMethodOf, type SelectedPayment } from '../request';
import { type CodeReader, type StaffProof, type StaffShare, scanStaffCode } from './staffCode';

/** "own": the wallet's or the bank's own app asks. */
type Question = 'biometric' | 'scan' | 'dialog' | 'own' | 'none';

/** They lead to an app or a sheet of their own, where the person agrees. */
const ASKING_THEMSELVES: ReadonlySet<string> = new Set([
  PaymentMethodType.APPLEPAY,
  PaymentMethodType.GOOGLEPAY,
  PaymentMethodType.ALIPAY,
  PaymentMethodType.GRABPAY,
  PaymentMethodType.LINEPAY,
  PaymentMethodType.TNG,
  PaymentMethodType.PAYNOW,
]);

function questionOf({ type, authorize }: PaymentMethod): Question {
  const asked = resolveAuthorizationType(type, authorize);
  if (type === PaymentMethodType.MANUAL) return asked === 'scan' ? 'scan' : 'dialog';
  if (isNativePayMethod(type)) return 'own';
  if (requiresAuthorization(asked)) return 'biometric';
  return ASKING_THEMSELVES.has(type) ? 'own' : 'none';
}

/** Whoever pays the rest asks for all; vouchers and balances among themselves, if one of them wants it. */
export function findQuestion(payments: readonly SelectedPayment[]): Question {
  const main = primaryMethodOf(payments);
  if (main && !isPartial(main.type)) return questionOf(main);
  return payments.some(({ method }) => questionOf(method) === 'biometric') ? 'biometric' : 'none';
}

async function confirmInDialog(): Promise<boolean> {
  const choice = await showSystemDialog({
    title: translate('payment.request.submitOrderTitle'),
    message: translate('payment.request.submitOrderMessage'),
    buttons: [{ title: translate('buttons.cancel'), style: 'cancel' }, { title: translate('buttons.confirm') }],
  });
  return choice === 1;
}

/** The staff's proof or an empty one; null when the person would rather not. */
export async function authorise(
  payments: readonly SelectedPayment[],
  codes: CodeReader,
  { mustAsk, promptMessage, ...shop }: Pick<StaffShare, 'masterId' | 'merchantIds' | 'currency'> & Confirmation,
): Promise<Partial<StaffProof> | null> {
  switch (findQuestion(payments)) {
    case 'biometric':
      return (await confirmPerson({ mustAsk, promptMessage })) ? {} : null;
    case 'dialog':
      return (await confirmInDialog()) ? {} : null;
    case 'scan': {
      const manual = payments.filter(({ method }) => method.type === PaymentMethodType.MANUAL);
      const amount = roundToCurrency(
        manual.reduce((sum, payment) => sum + payment.amount, 0),
        shop.currency,
      );
      return scanStaffCode(codes, { ...shop, amount });
    }
    default:
      return {};
  }
}
