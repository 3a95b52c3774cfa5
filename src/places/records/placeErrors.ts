/** What can go wrong with places, for callers that ask by code. */
export const PLACE_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'PLACE_NOT_FOUND',
    INVALID_DATA: 'INVALID_PLACE_DATA',
    CREATION_FAILED: 'PLACE_CREATION_FAILED',
    UPDATE_FAILED: 'PLACE_UPDATE_FAILED',
    DELETE_FAILED: 'PLACE_DELETE_FAILED',
    INVALID_POSITION: 'INVALID_POSITION',
    INVALID_ADDRESS: 'INVALID_ADDRESS',
    DUPLICATE_PLACE: 'DUPLICATE_PLACE',
    PERMISSION_DENIED: 'PLACE_PERMISSION_DENIED',
  },
} as const;
type PlaceErrorCode = (typeof PLACE_CONSTANTS.ERRORS)[keyof typeof PLACE_CONSTANTS.ERRORS];

export class PlaceError extends Error {
  override readonly name = 'PlaceError';

  constructor(
    message: string,
    readonly code: PlaceErrorCode,
    cause?: Error,
  ) {
    super(message, cause && { cause });
  }
}
