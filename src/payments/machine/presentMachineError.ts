/** Why the door stays shut, and what the one button does about it. */
import type { AppError } from '@/core/errors/appError';
import { NETWORK, PAYMENT, Service } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { Translate } from '@/core/i18n/translate';
import { formatCurrencyDisplay } from '@/core/money/money';
import { getField, getText } from '@/core/util/objects';

type PrimaryAction = 'retry' | 'topUp' | 'dismiss';

interface MachineErrorPresentation {
  readonly titleKey: TranslationKey;
  readonly subtext: string;
  readonly primaryAction: PrimaryAction;
}

const { PAYMENT_INSUFFICIENT_FUNDS } = Service.PAYMENT;
const { ORDER_MACHINE_BUSY, ORDER_MACHINE_DOOR_OPENED, ORDER_MACHINE_UNAVAILABLE } = Service.ORDER;

const topUp = ['machine.error.topUpRequired', 'topUp'] as const;
const service = ['machine.error.serviceError', 'retry'] as const;
const PRESENTATIONS = new Map<string, readonly [TranslationKey, PrimaryAction]>([
  [PAYMENT_INSUFFICIENT_FUNDS, topUp],
  [PAYMENT.PAYMENT_INSUFFICIENT_BALANCE, topUp],
  [ORDER_MACHINE_BUSY, ['machine.error.machineInUse', 'retry']],
  [ORDER_MACHINE_DOOR_OPENED, ['machine.error.machineInUse', 'retry']],
  [ORDER_MACHINE_UNAVAILABLE, ['machine.error.machineUnavailable', 'dismiss']],
  [NETWORK.NETWORK_OFFLINE, ['machine.error.networkError', 'retry']],
  [NETWORK.NETWORK_TIMEOUT, service],
  [NETWORK.REQUEST_SERVER_ERROR, service],
  [NETWORK.REQUEST_CIRCUIT_OPEN, service],
]);

export const isBalanceTooSmall = ({ code }: AppError): boolean => PRESENTATIONS.get(code) === topUp;

export function presentMachineError(error: AppError, translate: Translate, locale: string): MachineErrorPresentation {
  const [titleKey, primaryAction] = PRESENTATIONS.get(error.code) ?? ['machine.error.authorizationFailed', 'retry'];
  const balance = getField(error.details, 'balance', 'number');
  const required = getField(error.details, 'required', 'number');
  const currency = getText(error.details, 'currency');
  const isMissingKnown = primaryAction === 'topUp' && balance !== undefined && required !== undefined && currency;
  const subtext = isMissingKnown
    ? translate('machine.error.addAmountToContinue', {
        amount: formatCurrencyDisplay(required - balance, currency, locale),
      })
    : errMessage(error);
  return { titleKey, subtext, primaryAction };
}
