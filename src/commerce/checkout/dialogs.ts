/** What a checkout says and asks by itself, for whoever orders without a screen that does. */
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { CheckoutType } from '../vocabulary';
import type { CheckoutResult } from './checkout';

interface Question {
  readonly title: string;
  readonly message: string;
  readonly buttons: ReadonlyArray<{ readonly text: string; readonly style?: 'cancel' }>;
}

/** The index of the pressed button. */
const ask = (bus: EventBus, question: Question): Promise<number | undefined> =>
  new Promise((resolve) => {
    const onResult = ({ buttonIndex }: { readonly buttonIndex?: number }) => resolve(buttonIndex);
    const request = { ...question, source: EventSource.SYSTEM, cancelable: false, onResult };
    bus.emit<string>(Events.UI_DIALOG_SHOW, request, 'CheckoutOrchestrator');
  });

export async function showUserMessage(bus: EventBus, message: NonNullable<CheckoutResult['userMessage']>) {
  await ask(bus, { ...message, buttons: [{ text: translate('buttons.ok') }] });
}

/** Whether the person wants to order what costs nothing. */
export async function showConfirmationDialog(bus: EventBus, type: CheckoutType): Promise<boolean> {
  const answer = await ask(bus, {
    title: translate(type === CheckoutType.FREE ? 'bag.submitOrder' : 'bag.confirmOrder'),
    message: translate('bag.submitOrderMessage'),
    buttons: [{ text: translate('buttons.cancel'), style: 'cancel' }, { text: translate('buttons.confirm') }],
  });
  return answer === 1;
}
