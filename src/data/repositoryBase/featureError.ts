/** A failure in the words of one area. Repositories hand it on as it is, because it has a code of its own. */
export abstract class FeatureError extends Error {
  constructor(
    message: string,
    readonly code: string,
    cause?: unknown,
  ) {
    super(message, cause === undefined ? undefined : { cause });
  }
}
