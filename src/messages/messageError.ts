import { FeatureError } from '@/data/repository/featureError';

export const MESSAGE_CONSTANTS = {
  ERRORS: { NOT_FOUND: 'MESSAGE_NOT_FOUND', INVALID_DATA: 'INVALID_MESSAGE_DATA' },
  DEFAULTS: { LIMIT: 50 },
  VALIDATION: {
    /** A page with more bytes is shown as it is. */
    HTML_SIZE_THRESHOLD: 52_428_800,
  },
} as const;

export class MessageError extends FeatureError {
  override readonly name = 'MessageError';
}
