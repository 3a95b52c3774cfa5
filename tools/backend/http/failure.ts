/** A refusal that the caller is told of, in the backend's own error form. */
export class ApiFailure extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string = code,
    readonly details: Record<string, unknown> = {},
    /** Records that the refusal comes with. */
    readonly sync?: readonly object[],
  ) {
    super(message);
  }
}
