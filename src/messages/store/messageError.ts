import { FeatureError } from '@/data/repositoryBase/featureError';

export const MESSAGE_CONSTANTS = {
  ERRORS: { NOT_FOUND: 'MESSAGE_NOT_FOUND', INVALID_DATA: 'INVALID_MESSAGE_DATA' },
  DEFAULTS: { LIMIT: 50, OFFSET: 0, SORT_BY: 'createdAt', SORT_ORDER: 'desc' },
  VALIDATION: {
    MAX_SUBJECT_LENGTH: 200,
    MAX_PREVIEW_LENGTH: 500,
    /** A page with more bytes is shown as it is. */
    HTML_SIZE_THRESHOLD: 52_428_800,
  },
} as const;

export class MessageError extends FeatureError {
  override readonly name = 'MessageError';
}
