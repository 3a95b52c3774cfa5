/**
 * Turns what any code asks for over the event bus into what the person sees, hears and feels, so
 * that services and actions need to know nothing of the screen. Each request carries its own
 * callbacks for the answer. Both modes start it; the end of either stops it.
 */
import { type EventHandler, globalEventEmitter, offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { type EventName, Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { playHaptic } from '@/platform/haptics';
import type { HapticPattern } from '@/platform/haptics/types';
import { NetworkRequiredDialog } from '@/shared/ui/dialogs/NetworkRequiredDialog';
import { type UpdateRequest, UpdateRequiredDialog } from '@/shared/ui/dialogs/UpdateRequiredDialog';
import {
  type ModalHandlers,
  type ModalRequest,
  type ModalRequests,
  NOT_SHOWN,
  ownModals,
} from '@/shared/ui/modals/modalTypes';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { NO_CHOICE } from '@/shared/ui/overlays/showDialog';
import { showToast } from '@/shared/ui/overlays/toasts';
import { brief } from '@/shared/ui/primitives/Speaker';
import { isSoundName } from '@/shared/ui/sounds/catalogue';
import { playSound } from '@/shared/ui/sounds/sounds';
import { handleDialogShowEvent, toAlertText } from './dialogRequests';
import { endAllLoading, handleLoadingHideEvent, handleLoadingShowEvent } from './loadingRequests';
import type { OptionsRequest, StoreSelectorRequest, ToastRequest } from './requests';

const log = logger('UIEventHandler');

const HAPTICS: Readonly<Record<HapticPattern, true>> = {
  selection: true,
  impactLight: true,
  impactMedium: true,
  impactHeavy: true,
  notificationSuccess: true,
  notificationWarning: true,
  notificationError: true,
  call: true,
};

const isHaptic = (type: string): type is HapticPattern => Object.hasOwn(HAPTICS, type);

// Requests also come from a server, in actions and widgets: what they name may be unknown here.

function triggerHapticFeedback({ type = 'selection' }: { readonly type?: string } = {}): void {
  if (isHaptic(type)) playHaptic(type);
  else log.debug('Haptic feedback not available', { type });
}

function handlePlaySoundEvent({ sound }: { readonly sound?: unknown } = {}): void {
  if (isSoundName(sound)) void playSound(sound);
}

let modals: ModalHandlers = ownModals;

function showModal<Type extends keyof ModalRequests>(type: Type, request: ModalRequests[Type]): Promise<void> {
  const show = Object.hasOwn(modals, type) ? modals[type] : undefined;
  if (show) return show(request);
  log.warn(type ? `Unsupported modal type: ${type}` : 'UI_MODAL_SHOW event missing modalType field');
  request.onResult?.(NOT_SHOWN);
  return Promise.resolve();
}

async function handleModalShowEvent(request: ModalRequest): Promise<void> {
  try {
    await showModal(request.modalType, request);
  } catch (cause) {
    log.debug('Failed to show modal', { modalType: request.modalType }, cause);
    request.onResult?.(NOT_SHOWN);
  }
}

/** For a request without `onSelect`: nobody waits for the chosen store, so it is shown on the map. */
function showOnMap(params: { readonly cardId?: string; readonly placeId: string }): void {
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'PlaceMap', params }, 'uiEventListener');
}

async function handleStoreSelectorShowEvent(request: StoreSelectorRequest): Promise<void> {
  const { cardId, masterId, cardMasterId = masterId, types, category, plural, onSelect, onCancel } = request;
  await handleModalShowEvent({
    modalType: 'storeSelector',
    cardId,
    cardMasterId,
    types,
    category,
    plural,
    onResult(answer) {
      if (!('place' in answer)) onCancel?.();
      else if (onSelect) onSelect(answer.place);
      else showOnMap({ cardId, placeId: answer.place.id });
    },
  });
}

async function handleOptionsDialogShowEvent(request: OptionsRequest = {}): Promise<void> {
  const { title, speaker, options, dismissible, onResult } = request;
  if (!options?.length) log.warn('UI_OPTIONS_DIALOG_SHOW event missing options');
  const choices = (options ?? []).map((option) => ({
    label: toAlertText(option.title) ?? '',
    isDestructive: option.destructive,
  }));
  const index =
    choices.length > 0 ? await showActionSheet({ title, speaker, options: choices, dismissible }) : NO_CHOICE;
  const dismissed = index === NO_CHOICE;
  onResult?.({ selectedIndex: dismissed ? null : index, dismissed });
}

function handleToastShowEvent({ speaker, type, position, ...toast }: Partial<ToastRequest> = {}): void {
  const message = brief(toast.message, speaker);
  // How long others speak is up to the app.
  const duration = speaker ? undefined : toast.duration;
  if (message) void showToast(message, type, { speaker, position, duration });
  else log.warn('UI_TOAST_SHOW event missing message field');
}

async function handleUpdateRequiredEvent({ minVersion, ...app }: Partial<UpdateRequest> = {}): Promise<void> {
  if (minVersion) await UpdateRequiredDialog.show({ minVersion, ...app });
  else log.warn('UI_UPDATE_REQUIRED event missing minVersion field');
}

/** The name of an event names its subscription, too. */
const HANDLERS = {
  [Events.UI_PLAY_SOUND]: handlePlaySoundEvent,
  [Events.UI_HAPTIC_FEEDBACK]: triggerHapticFeedback,
  [Events.WIDGET_STORE_SELECTOR_SHOW]: handleStoreSelectorShowEvent,
  [Events.UI_MODAL_SHOW]: handleModalShowEvent,
  [Events.UI_DIALOG_SHOW]: handleDialogShowEvent,
  [Events.UI_OPTIONS_DIALOG_SHOW]: handleOptionsDialogShowEvent,
  [Events.UI_TOAST_SHOW]: handleToastShowEvent,
  [Events.UI_LOADING_SHOW]: handleLoadingShowEvent,
  [Events.UI_LOADING_HIDE]: handleLoadingHideEvent,
  [Events.UI_UPDATE_REQUIRED]: handleUpdateRequiredEvent,
  [Events.UI_NETWORK_REQUIRED]: () => NetworkRequiredDialog.show(),
} satisfies { readonly [Event in EventName]?: EventHandler<Event> };

let subscriptions: string[] = [];

/**
 * Listens once, however often it is called, and returns the ids of the subscriptions. The modals
 * of other areas are shown until the end of the mode that brings them.
 */
export function initializeUIEventListeners(others: ModalHandlers = {}): readonly string[] {
  modals = { ...ownModals, ...others };
  if (subscriptions.length === 0) {
    subscriptions = Object.entries(HANDLERS).map(([event, handler]) =>
      onSystemEvent(event, handler, { id: event.replaceAll('.', '_') }),
    );
  }
  return subscriptions;
}

export function cleanupUIEventListeners(): void {
  if (subscriptions.length > 0) log.info(`Cleaning up ${subscriptions.length} UI event listeners`);
  for (const id of subscriptions) offSystemEvent(id);
  subscriptions = [];
  modals = ownModals;
  endAllLoading();
}
