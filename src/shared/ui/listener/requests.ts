/** What any code may ask of the interface over the event bus, and with which data. */
import type { Events } from '@/core/events/catalogue';
import type { Place } from '@/data/records/places/place';
import type { HapticPattern } from '@/platform/haptics/types';
import type { UpdateRequest } from '@/shared/ui/dialogs/UpdateRequiredDialog';
import type { ModalRequest, NOT_SHOWN } from '@/shared/ui/modals/modalTypes';
import type { ToastProps } from '@/shared/ui/overlays/overlayManager';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import type { SoundName } from '@/shared/ui/sounds/catalogue';
import type { DialogRequest } from './dialogRequests';

export interface OptionsRequest extends Spoken {
  readonly title?: string;
  readonly options?: ReadonlyArray<{ readonly title?: unknown; readonly destructive?: boolean }> | null;
  readonly dismissible?: boolean;
  readonly onResult?: (result: { readonly selectedIndex: number | null; readonly dismissed: boolean }) => void;
}

export interface ToastRequest extends Spoken, Pick<ToastProps, 'type' | 'position' | 'duration'> {
  readonly message: string;
}

export interface LoadingRequest extends Spoken {
  readonly message?: string;
  readonly correlationId?: string;
  readonly blocking?: boolean;
  /** The program whose page has people wait. */
  readonly page?: string;
}

interface StoreSelection {
  readonly cardId?: string;
  readonly cardMasterId?: string;
  /** How the store is to hand over what is bought there. */
  readonly types?: readonly string[];
  readonly category?: string;
  readonly plural?: string;
}

export interface StoreSelectorRequest extends StoreSelection {
  readonly masterId?: string;
  readonly onSelect?: (place: Place) => void;
  readonly onCancel?: () => void;
}

declare module '@/shared/ui/modals/modalTypes' {
  interface ModalRequests {
    storeSelector: StoreSelection & {
      readonly onResult?: (answer: { readonly place: Place } | typeof NOT_SHOWN) => void;
    };
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_PLAY_SOUND]: { sound: SoundName; reason?: string };
    /** A light tick unless it says more. */
    [Events.UI_HAPTIC_FEEDBACK]: { type?: HapticPattern; reason?: string };
    [Events.UI_MODAL_SHOW]: ModalRequest;
    [Events.UI_DIALOG_SHOW]: DialogRequest;
    [Events.UI_OPTIONS_DIALOG_SHOW]: OptionsRequest;
    [Events.UI_TOAST_SHOW]: ToastRequest;
    /** Each needs its `UI_LOADING_HIDE`, with the same `page`. */
    [Events.UI_LOADING_SHOW]: LoadingRequest;
    [Events.UI_LOADING_HIDE]: Pick<LoadingRequest, 'page'>;
    [Events.UI_UPDATE_REQUIRED]: UpdateRequest;
    [Events.WIDGET_STORE_SELECTOR_SHOW]: StoreSelectorRequest;
  }
}
