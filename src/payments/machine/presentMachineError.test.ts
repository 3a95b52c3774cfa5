import { AppError } from '@/core/errors/appError';
import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import { presentMachineError } from './presentMachineError';

beforeAll(() => globalI18nManager.init());

it.each([
  ['payment_insufficient_funds', { balance: 5, required: 20, currency: 'SGD' }, 'topUpRequired', 'topUp', /15\.00/],
  ['payment_insufficient_balance', {}, 'topUpRequired', 'topUp', /balance isn't enough/],
  ['order_machine_busy', {}, 'machineInUse', 'retry', /busy/],
  ['order_machine_unavailable', {}, 'machineUnavailable', 'dismiss', /./],
  ['network_offline', {}, 'networkError', 'retry', /offline/],
  ['request_circuit_open', {}, 'serviceError', 'retry', /./],
  ['payment_card_declined', {}, 'authorizationFailed', 'retry', /your bank/],
])('says what to do about %s', (code, details, title, primaryAction, subtext) => {
  expect(presentMachineError(new AppError({ code, details }), translate, 'en-SG')).toEqual({
    titleKey: `machine.error.${title}`,
    subtext: expect.stringMatching(subtext),
    primaryAction,
  });
});
