/**
 * The browser's own alerts have one button or two and cannot name them, so the page draws one
 * like a phone's. As a modal dialog it lies above all of the app and keeps the focus.
 */
import { backButton } from '../backButton/index.web';
import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { AlertRequest, ShowAlert } from './types';

const STYLE = `
.system-alert { box-sizing: border-box; width: min(320px, calc(100vw - 48px)); padding: 24px 24px 16px; border: 0;
  border-radius: 24px; font: 15px/1.45 system-ui, sans-serif; color: #1c1b1f; background: #f7f5fa;
  box-shadow: 0 8px 32px rgb(0 0 0 / 0.35); animation: system-alert 150ms ease-out; }
.system-alert::backdrop { background: rgb(0 0 0 / 0.5); }
.system-alert h2 { margin: 0 0 12px; font-size: 19px; line-height: 1.3; font-weight: 600; }
.system-alert p { margin: 0 0 12px; white-space: pre-line; opacity: 0.8; }
.system-alert footer { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 4px; margin: 0 -8px; }
.system-alert button { min-width: 56px; min-height: 44px; padding: 0 12px; border: 0; border-radius: 22px;
  font: inherit; font-weight: 600; color: #0b57d0; background: none; cursor: pointer; }
.system-alert button:hover, .system-alert button:focus-visible { background: rgb(128 128 128 / 0.16); }
.system-alert button:focus-visible { outline: 2px solid; outline-offset: -2px; }
.system-alert button.destructive { color: #b3261e; }
@keyframes system-alert { from { opacity: 0; transform: scale(0.94); } }
@media (prefers-reduced-motion) { .system-alert { animation: none; } }
@media (prefers-color-scheme: dark) {
  .system-alert { color: #f1eff4; background: #2f2d33; }
  .system-alert button { color: #a8c7fa; }
  .system-alert button.destructive { color: #f2b8b5; }
}`;

/** Null where nobody has asked for an alert yet. */
let styleSheet: HTMLStyleElement | null = null;

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, text: string): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag);
  made.textContent = text;
  return made;
}

function draw({ title, message, buttons, cancelable, onDismiss }: AlertRequest): void {
  if (!styleSheet) {
    styleSheet = element('style', STYLE);
    document.head.append(styleSheet);
  }
  const dialog = element('dialog', '');
  let answer = onDismiss;

  const footer = element('footer', '');
  footer.append(
    ...buttons.map(({ text, style = 'default', onPress }) => {
      const button = element('button', text);
      button.className = style;
      button.onclick = () => {
        answer = onPress;
        dialog.close();
      };
      return button;
    }),
  );
  dialog.className = 'system-alert';
  dialog.role = 'alertdialog';
  dialog.ariaLabel = title || message;
  dialog.append(...(title ? [element('h2', title)] : []), ...(message ? [element('p', message)] : []), footer);

  const dismiss = () => {
    if (cancelable) dialog.close();
    return true;
  };
  const forget = backButton.watch(dismiss);
  dialog.onclick = ({ target }) => {
    if (target === dialog) dismiss();
  };
  dialog.onclose = () => {
    forget();
    dialog.remove();
    answer?.();
  };
  document.body.append(dialog);
  dialog.showModal();
}

const shownAlerts: AlertRequest[] = [];

/** Takes the newest alert away: only one can be answered at a time. */
function takeAlert(): AlertRequest {
  const alert = shownAlerts.pop();
  if (!alert) throw new Error('No alert is shown');
  return alert;
}

export const showAlert: ShowAlert = (request) => {
  if (inBrowser) draw(request);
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
