/**
 * The modals that any code asks for by name over the event bus. Areas above this floor add theirs
 * to the table when they are loaded.
 *
 * Whoever asks waits for an answer, so a request that shows nothing is answered as dismissed.
 */
import { logger } from '@/core/log/logger';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import { InputDialog, type InputRequest, type InputResult } from '@/shared/ui/dialogs/InputDialog';
import {
  PermissionDialog,
  type PermissionDialogMode,
  type PermissionDialogResult,
} from '@/shared/ui/dialogs/PermissionDialog';
import { handlePickerModal } from './pickerModal';

/** Takes the whole request; each type has its own fields and answers through its `onResult`. */
export type ModalHandler = (request: never) => Promise<void>;

/** The answer to a request that could not be shown. */
export const NOT_SHOWN = { granted: false, dismissed: true } as const;

interface PermissionRequest {
  readonly feature?: PermissionFeature;
  readonly dismissable?: boolean;
  readonly mode?: PermissionDialogMode;
  readonly onResult?: (result: PermissionDialogResult | typeof NOT_SHOWN) => void;
}

async function handlePermissionModal({
  feature,
  dismissable = true,
  mode,
  onResult,
}: PermissionRequest): Promise<void> {
  onResult?.(feature ? await PermissionDialog.show(feature, { dismissable, mode }) : NOT_SHOWN);
}

interface InputModalRequest extends Omit<InputRequest, 'buttons'> {
  readonly buttons?: InputRequest['buttons'] | null;
  readonly onResult?: (result: InputResult) => void;
}

async function handleInputModal(request: InputModalRequest): Promise<void> {
  const { title, message, placeholder, buttons, properties, onResult } = request;
  const shown = { title, placeholder: placeholder || message, buttons: buttons ?? [], properties };
  onResult?.(await InputDialog.show(shown));
}

interface CustomRequest {
  readonly onResult?: (result: typeof NOT_SHOWN) => void;
}

async function handleCustomModal({ onResult }: CustomRequest): Promise<void> {
  logger('handleCustomModal').debug('Custom modals not yet implemented');
  onResult?.(NOT_SHOWN);
}

export const modalHandlers = new Map<string, ModalHandler>([
  ['permission', handlePermissionModal],
  ['input', handleInputModal],
  ['picker', handlePickerModal],
  ['custom', handleCustomModal],
]);
