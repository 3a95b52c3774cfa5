/** The browser's own alerts have one button or two and cannot name them, so the app draws its dialogs in their place. */
import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { AlertRequest, DrawAlertsBy, ShowAlert } from './types';

let draw: ShowAlert | null = null;

export const drawAlertsBy: DrawAlertsBy = (drawing) => {
  draw = drawing;
};

const shownAlerts: AlertRequest[] = [];

/** Takes the newest alert away: only one can be answered at a time. */
function takeAlert(): AlertRequest {
  const alert = shownAlerts.pop();
  if (!alert) throw new Error('No alert is shown');
  return alert;
}

export const showAlert: ShowAlert = (request) => {
  if (inBrowser && draw) draw(request);
  else shownAlerts.push(request);
};

export const alertControls = {
  /** What tests are shown in place of a drawn alert, newest last. */
  shownAlerts: shownAlerts as readonly AlertRequest[],
  pressAlertButton(text: string): void {
    const { buttons } = takeAlert();
    const button = buttons.find((candidate) => candidate.text === text);
    if (!button) throw new Error(`The alert has no button "${text}"`);
    button.onPress?.();
  },
  /** A tap beside it, or the way back. */
  dismissAlert(): void {
    const { cancelable, onDismiss } = takeAlert();
    if (!cancelable) throw new Error('The alert wants an answer');
    onDismiss?.();
  },
};

onReset(() => {
  shownAlerts.length = 0;
});
