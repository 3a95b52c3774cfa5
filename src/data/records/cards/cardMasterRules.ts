/** Limits, defaults and failures of the services that manage card masters. */

export const CARDMASTER_CONSTANTS = {
  ERROR_CODES: {
    NOT_FOUND: 'CARDMASTER_NOT_FOUND',
    INVALID_DATA: 'INVALID_CARDMASTER_DATA',
    INVALID_INPUT: 'INVALID_CARDMASTER_INPUT',
    CREATION_FAILED: 'CARDMASTER_CREATION_FAILED',
    UPDATE_FAILED: 'CARDMASTER_UPDATE_FAILED',
    DELETE_FAILED: 'CARDMASTER_DELETE_FAILED',
    QUERY_FAILED: 'CARDMASTER_QUERY_FAILED',
    INVALID_STATE: 'INVALID_CARDMASTER_STATE',
    INVALID_PRIORITY: 'INVALID_CARDMASTER_PRIORITY',
    QUALIFICATION_FAILED: 'CARDMASTER_QUALIFICATION_FAILED',
    CREDENTIAL_FAILED: 'CARDMASTER_CREDENTIAL_FAILED',
    STEP_TRANSITION_FAILED: 'CARDMASTER_STEP_TRANSITION_FAILED',
  },
  DEFAULTS: {
    LIMIT: 50,
    OFFSET: 0,
    SORT_BY: 'priority',
    SORT_ORDER: 'desc',
    STATE: 'active',
    VISIBLE: true,
    PRIORITY: 0,
  },
  /** Both ends count; the name is measured without the blanks around it. */
  VALIDATION: {
    MIN_NAME_LENGTH: 1,
    MAX_NAME_LENGTH: 128,
    MIN_PRIORITY: 0,
    MAX_PRIORITY: 1000,
  },
} as const;

type ErrorCodes = typeof CARDMASTER_CONSTANTS.ERROR_CODES;
export type CardMasterErrorCode = ErrorCodes[keyof ErrorCodes];

export class CardMasterError extends Error {
  override readonly name = 'CardMasterError';

  constructor(
    message: string,
    readonly code: CardMasterErrorCode,
    readonly originalError?: unknown,
  ) {
    super(message);
  }
}
