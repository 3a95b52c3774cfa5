/**
 * Turns what any code asks for over the event bus into what the person sees, hears and feels, so
 * that services and actions need to know nothing of the screen. Each request carries its own
 * callbacks for the answer. Both modes start it; the end of either stops it.
 */
import { type EventHandler, offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { playHaptic } from '@/platform/haptics';
import type { HapticPattern } from '@/platform/haptics/types';
import { links } from '@/platform/links';
import { type UpdateRequest, UpdateRequiredDialog } from '@/shared/ui/dialogs/UpdateRequiredDialog';
import { modalHandlers, NOT_SHOWN } from '@/shared/ui/modals/typeHandlers';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { NO_CHOICE } from '@/shared/ui/overlays/showDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showToast } from '@/shared/ui/overlays/toasts';
import { isSoundName } from '@/shared/ui/sounds/catalogue';
import { playSound } from '@/shared/ui/sounds/sounds';
import { handleDialogShowEvent } from './dialogRequests';
import { handleStoreSelectorShowEvent } from './storeSelector';

const log = logger('UIEventHandler');

const HAPTICS: Readonly<Record<HapticPattern, true>> = {
  selection: true,
  impactLight: true,
  impactMedium: true,
  impactHeavy: true,
  notificationSuccess: true,
  notificationWarning: true,
  notificationError: true,
};

const isHaptic = (type: string): type is HapticPattern => Object.hasOwn(HAPTICS, type);

function triggerHapticFeedback({ type = 'selection' }: { readonly type?: string } = {}): void {
  if (isHaptic(type)) playHaptic(type);
  else log.debug('Haptic feedback not available', { type });
}

function handlePlaySoundEvent({ sound }: { readonly sound?: unknown } = {}): void {
  if (isSoundName(sound)) void playSound(sound);
}

interface ModalRequest {
  readonly modalType?: string;
  readonly onResult?: (result: typeof NOT_SHOWN) => void;
}

async function handleModalShowEvent(request: ModalRequest = {}): Promise<void> {
  const { modalType, onResult } = request;
  // Each handler reads the fields of its own type.
  const handle = modalHandlers.get(modalType ?? '') as ((request: ModalRequest) => Promise<void>) | undefined;
  if (!handle) {
    log.warn(modalType ? `Unsupported modal type: ${modalType}` : 'UI_MODAL_SHOW event missing modalType field');
    onResult?.(NOT_SHOWN);
    return;
  }
  try {
    await handle(request);
  } catch (cause) {
    log.debug('Failed to show modal', { modalType }, cause);
    onResult?.(NOT_SHOWN);
  }
}

interface OptionsRequest {
  readonly title?: string;
  readonly options?: ReadonlyArray<{ readonly title: string; readonly destructive?: boolean }> | null;
  readonly dismissible?: boolean;
  readonly onResult?: (result: { readonly selectedIndex: number | null; readonly dismissed: boolean }) => void;
}

async function handleOptionsDialogShowEvent(request: OptionsRequest = {}): Promise<void> {
  const { title, options, dismissible, onResult } = request;
  if (!options?.length) log.warn('UI_OPTIONS_DIALOG_SHOW event missing options');
  const choices = (options ?? []).map((option) => ({ label: option.title, isDestructive: option.destructive }));
  const index = choices.length > 0 ? await showActionSheet({ title, options: choices, dismissible }) : NO_CHOICE;
  const dismissed = index === NO_CHOICE;
  onResult?.({ selectedIndex: dismissed ? null : index, dismissed });
}

interface ToastRequest {
  readonly message?: string;
  readonly type?: string;
  readonly position?: string;
  readonly duration?: number;
}

function handleToastShowEvent({ message, type, position, duration }: ToastRequest = {}): void {
  if (message) void showToast(message, type, { position, duration });
  else log.warn('UI_TOAST_SHOW event missing message field');
}

/** How many wait behind the loading overlay because of an event. */
let waiting = 0;

function handleLoadingShowEvent({ message }: { readonly message?: string } = {}): void {
  waiting += 1;
  OverlayManager.showLoading({ message });
}

function handleLoadingHideEvent(): void {
  waiting = Math.max(0, waiting - 1);
  OverlayManager.hideLoading();
}

async function handleUpdateRequiredEvent({ minVersion, ...app }: Partial<UpdateRequest> = {}): Promise<void> {
  if (minVersion) await UpdateRequiredDialog.show({ minVersion, ...app });
  else log.warn('UI_UPDATE_REQUIRED event missing minVersion field');
}

async function handleNetworkRequiredEvent(): Promise<void> {
  await showSystemDialog({
    title: translate('err.network_required'),
    message: translate('err.network_offline'),
    buttons: [
      { title: translate('buttons.ok') },
      { title: translate('buttons.settings'), onPress: () => void links.openAppSettings() },
    ],
  });
}

/** In the order of subscription; the key names the subscription, too. */
const HANDLERS: ReadonlyArray<readonly [event: string, handler: EventHandler]> = [
  [Events.UI_PLAY_SOUND, handlePlaySoundEvent],
  [Events.UI_HAPTIC_FEEDBACK, triggerHapticFeedback],
  [Events.WIDGET_STORE_SELECTOR_SHOW, handleStoreSelectorShowEvent],
  [Events.UI_MODAL_SHOW, handleModalShowEvent],
  [Events.UI_DIALOG_SHOW, handleDialogShowEvent],
  [Events.UI_OPTIONS_DIALOG_SHOW, handleOptionsDialogShowEvent],
  [Events.UI_TOAST_SHOW, handleToastShowEvent],
  [Events.UI_LOADING_SHOW, handleLoadingShowEvent],
  [Events.UI_LOADING_HIDE, handleLoadingHideEvent],
  [Events.UI_UPDATE_REQUIRED, handleUpdateRequiredEvent],
  [Events.UI_NETWORK_REQUIRED, handleNetworkRequiredEvent],
];

let subscriptions: string[] = [];

/** Listens once, however often it is called. Returns the ids of the subscriptions. */
export function initializeUIEventListeners(): readonly string[] {
  if (subscriptions.length === 0) {
    subscriptions = HANDLERS.map(([event, handler]) =>
      onSystemEvent(event, handler, { id: event.replaceAll('.', '_') }),
    );
  }
  return subscriptions;
}

export function cleanupUIEventListeners(): void {
  if (subscriptions.length > 0) log.info(`Cleaning up ${subscriptions.length} UI event listeners`);
  for (const id of subscriptions) offSystemEvent(id);
  subscriptions = [];
  // Nobody would hear of their end any more, and the overlay would lock the next mode's screens.
  while (waiting > 0) handleLoadingHideEvent();
}
