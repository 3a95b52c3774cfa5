import { translate } from '@/core/i18n/translate';
import { BiometricService } from './biometrics';

export interface Confirmation {
  readonly promptMessage?: string;
  /** Then a phone without any lock doesn't pass. */
  readonly mustAsk?: boolean;
}

/** Whether it is the phone's owner who agrees. */
export async function confirmPerson({ promptMessage, mustAsk = false }: Confirmation = {}): Promise<boolean> {
  const { isAvailable } = await BiometricService.isAvailable();
  if (!isAvailable) return !mustAsk;
  const cancelButtonText = translate('buttons.cancel');
  const message = promptMessage ?? translate('payment.authorize.prompt');
  return (await BiometricService.authenticate({ promptMessage: message, cancelButtonText })).success;
}
