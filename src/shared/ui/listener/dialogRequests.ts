/**
 * Dialogs as any code asks for them over the event bus. The texts and buttons may come from a
 * server, so they are shown as far as they are texts; buttons may carry action commands.
 */
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import type { AlertButton } from '@/platform/alert/types';
import { answerColor } from '@/shared/ui/dialogs/answerColor';
import type { Origin } from '@/shared/ui/modals/types';
import { NO_CHOICE, showDialog } from '@/shared/ui/overlays/showDialog';
import { type SystemDialogButton, showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

interface DialogAction {
  readonly object: string;
  readonly action: string;
  readonly data?: PlainObject;
  /** A chain, run in place of the action itself. */
  readonly actions?: readonly DialogAction[];
}

interface DialogRequestButton {
  readonly text?: unknown;
  readonly style?: AlertButton['style'];
  /** Only the app's own dialog can wait with it. */
  readonly isToBeRead?: boolean;
  readonly actions?: readonly DialogAction[];
  readonly action?: DialogAction;
  /** Runs when the button has no action. */
  readonly onPress?: () => void;
  readonly onActionComplete?: () => void;
}

type DialogResult =
  | { readonly dismissed: true }
  | { readonly buttonIndex: number; readonly buttonText: unknown; readonly dismissed: false };

export interface DialogRequest extends Origin {
  readonly title?: unknown;
  readonly message?: unknown;
  readonly buttons?: readonly DialogRequestButton[] | null;
  /** The app's own dialog instead of the system's alert. */
  readonly custom?: boolean;
  readonly cancelable?: boolean;
  readonly onResult?: (result: DialogResult) => void;
}

/** What the listener asks of the signed-in mode's action service, which a higher floor builds. */
interface ActionStarter {
  start(command: object): Promise<unknown>;
}

const MOST_ALERT_BUTTONS = 3;

const log = logger('UIEventHandler');

export function toAlertText(value: unknown): string | undefined {
  if (typeof value === 'string' || value === undefined || value === null) return value ?? undefined;
  if (typeof value === 'number' || typeof value === 'boolean') return String(value);
  log.warn('UI_DIALOG_SHOW dropped non-string dialog text from event payload', { kind: typeof value });
  return undefined;
}

function actionStarter(): ActionStarter | undefined {
  const services: { readonly actionService?: ActionStarter } = hasPartyServices() ? getPartyServices() : {};
  return services.actionService;
}

/** Without the signed-in mode there is nobody to run actions, and nothing happens. */
async function startAction(action: object, onComplete?: () => void): Promise<void> {
  const starter = actionStarter();
  if (!starter) {
    log.debug('Dialog actions require party mode');
    return;
  }
  try {
    await starter.start({ data: {}, ...action });
    onComplete?.();
  } catch (cause) {
    log.debug('Failed to execute dialog actions', {}, cause);
  }
}

/** Starts what the button is for; the dialog's answer does not wait for it. */
function runButton({ actions, action, onPress, onActionComplete }: DialogRequestButton): void {
  const command = actions?.length ? { actions } : action;
  if (command) void startAction(command, onActionComplete);
  else onPress?.();
}

/** The request as far as it can be shown. */
interface ShownDialog extends Omit<DialogRequest, 'custom'> {
  readonly title?: string;
  readonly message?: string;
  readonly buttons: readonly DialogRequestButton[];
}

async function showOwnDialog({ buttons, cancelable = true, onResult, ...shown }: ShownDialog) {
  const index = await showDialog({
    ...shown,
    backdropDismiss: cancelable,
    buttons: buttons.map((button) => ({
      title: toAlertText(button.text) ?? '',
      color: answerColor(button, buttons),
      isToBeRead: button.isToBeRead === true,
      onPress: () => runButton(button),
    })),
  });
  const pressed = buttons[index];
  onResult?.(pressed ? { buttonIndex: index, buttonText: pressed.text, dismissed: false } : { dismissed: true });
}

async function showAlertDialog({ title, message, buttons, onResult }: ShownDialog) {
  const index = await showSystemDialog({
    title,
    message,
    buttons: buttons.map(
      (button, buttonIndex): SystemDialogButton => ({
        title: toAlertText(button.text) ?? '',
        style: button.style ?? 'default',
        onPress() {
          onResult?.({ buttonIndex, buttonText: button.text, dismissed: false });
          runButton(button);
        },
      }),
    ),
  });
  if (index === NO_CHOICE || buttons.length === 0) onResult?.({ dismissed: true });
}

export async function handleDialogShowEvent(request: DialogRequest = {}): Promise<void> {
  const { custom, speaker, isForOthers, onResult } = request;
  const title = toAlertText(request.title);
  const message = toAlertText(request.message);
  const buttons = request.buttons ?? [];
  if (!title && !message) {
    log.warn('UI_DIALOG_SHOW event missing required fields (at least title or message required)');
    onResult?.({ dismissed: true });
    return;
  }
  const hasTooMany = buttons.length > MOST_ALERT_BUTTONS;
  if (hasTooMany) {
    log.warn(
      `UI_DIALOG_SHOW event has ${buttons.length} buttons, native dialogs support max ${MOST_ALERT_BUTTONS}. Using custom dialog instead.`,
    );
  }
  const isAlert = custom !== true && !hasTooMany;
  // The system's alert has no place to say who speaks.
  const show = isAlert && !speaker ? showAlertDialog : showOwnDialog;
  const cancelable = request.cancelable ?? (isAlert ? buttons.length === 0 : undefined);
  await show({ title, message, speaker, isForOthers, buttons, cancelable, onResult });
}
