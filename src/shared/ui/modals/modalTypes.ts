/**
 * The modals that any code asks for by name over the event bus (`UI_MODAL_SHOW`).
 *
 * An area that brings one names its type here by declaration merging, and hands the function that
 * shows it to the listener in its file in `app/party/areas`. Whoever
 * asks waits for an answer, so each request is answered once, also when nothing can be shown.
 */
import { logger } from '@/core/log/logger';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import { InputDialog, type InputRequest, type InputResult } from '@/shared/ui/dialogs/InputDialog';
import {
  PermissionDialog,
  type PermissionDialogMode,
  type PermissionDialogResult,
} from '@/shared/ui/dialogs/PermissionDialog';

/** The answer to a request that could not be shown: every `onResult` takes it. */
export const NOT_SHOWN = { granted: false, dismissed: true } as const;

/** What a request of each type holds. */
export interface ModalRequests {
  permission: PermissionRequest;
  input: InputModalRequest;
  custom: CustomRequest;
}
type ModalType = keyof ModalRequests;

/** As it travels over the event bus. */
export type ModalRequest = { [Type in ModalType]: { readonly modalType: Type } & ModalRequests[Type] }[ModalType];

export type ModalHandlers = { readonly [Type in ModalType]?: (request: ModalRequests[Type]) => Promise<void> };

interface PermissionRequest {
  readonly feature?: PermissionFeature;
  readonly dismissable?: boolean;
  readonly mode?: PermissionDialogMode;
  readonly onResult?: (result: PermissionDialogResult | typeof NOT_SHOWN) => void;
}

async function showPermission({ feature, dismissable = true, mode, onResult }: PermissionRequest): Promise<void> {
  onResult?.(feature ? await PermissionDialog.show(feature, { dismissable, mode }) : NOT_SHOWN);
}

interface InputModalRequest extends Omit<InputRequest, 'buttons'> {
  readonly buttons?: InputRequest['buttons'] | null;
  readonly onResult?: (result: InputResult) => void;
}

async function showInput(request: InputModalRequest): Promise<void> {
  const { title, speaker, message, placeholder, buttons, properties, onResult } = request;
  const shown = { title, speaker, placeholder: placeholder || message, buttons: buttons ?? [], properties };
  onResult?.(await InputDialog.show(shown));
}

interface CustomRequest {
  readonly onResult?: (result: typeof NOT_SHOWN) => void;
}

async function showCustom({ onResult }: CustomRequest): Promise<void> {
  logger('handleCustomModal').debug('Custom modals not yet implemented');
  onResult?.(NOT_SHOWN);
}

/** Those that need no other area. */
export const ownModals: ModalHandlers = { permission: showPermission, input: showInput, custom: showCustom };
