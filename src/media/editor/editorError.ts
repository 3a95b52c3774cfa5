/** What fails between a picture and its edited form. */
import { AppError } from '@/core/errors/appError';
import { IMAGE, NETWORK } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';

export const IMAGE_EDITOR_ERRORS = {
  SURFACE_CREATION_FAILED: 'IMAGE_EDITOR_SURFACE_CREATION_FAILED',
  SNAPSHOT_CREATION_FAILED: 'IMAGE_EDITOR_SNAPSHOT_CREATION_FAILED',
  CANVAS_CREATION_FAILED: 'IMAGE_EDITOR_CANVAS_CREATION_FAILED',
  SAVE_OPERATION_FAILED: 'IMAGE_EDITOR_SAVE_OPERATION_FAILED',
  MEMORY_ALLOCATION_FAILED: 'IMAGE_EDITOR_MEMORY_ALLOCATION_FAILED',
  IMAGE_TOO_LARGE: 'IMAGE_EDITOR_IMAGE_TOO_LARGE',
  INVALID_IMAGE_FILE: 'IMAGE_EDITOR_INVALID_IMAGE_FILE',
  NETWORK_REQUIRED: 'IMAGE_EDITOR_NETWORK_REQUIRED',
} as const;
export type ImageEditorErrorCode = (typeof IMAGE_EDITOR_ERRORS)[keyof typeof IMAGE_EDITOR_ERRORS];

/** What the rest of the app calls them. The person's words hang on it, and whether another try makes sense. */
const KINDS: Readonly<Record<ImageEditorErrorCode, string>> = {
  IMAGE_EDITOR_SURFACE_CREATION_FAILED: IMAGE.IMAGE_SURFACE_FAILED,
  IMAGE_EDITOR_SNAPSHOT_CREATION_FAILED: IMAGE.IMAGE_SNAPSHOT_FAILED,
  IMAGE_EDITOR_CANVAS_CREATION_FAILED: IMAGE.IMAGE_CANVAS_FAILED,
  IMAGE_EDITOR_SAVE_OPERATION_FAILED: IMAGE.IMAGE_SAVE_FAILED,
  IMAGE_EDITOR_MEMORY_ALLOCATION_FAILED: IMAGE.IMAGE_MEMORY_FAILED,
  IMAGE_EDITOR_IMAGE_TOO_LARGE: IMAGE.IMAGE_TOO_LARGE,
  IMAGE_EDITOR_INVALID_IMAGE_FILE: IMAGE.IMAGE_INVALID_FILE,
  IMAGE_EDITOR_NETWORK_REQUIRED: NETWORK.NETWORK_OFFLINE,
};

export class ImageEditorError extends AppError {
  constructor(
    message: string,
    readonly editorCode: ImageEditorErrorCode,
    cause?: unknown,
  ) {
    super({ code: KINDS[editorCode], message, cause });
    this.name = 'ImageEditorError';
  }
}

export const getErrorMessage = (error: unknown): string =>
  error instanceof ImageEditorError ? errMessage(error) : translate('err.unknown_generic');
