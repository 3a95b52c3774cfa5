/** A refusal that the caller is told of, in the backend's own error form. */
export class ApiFailure extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string = code,
    /** About single fields of a refused form, a list. */
    readonly details: Record<string, unknown> | readonly object[] = {},
    /** Records that the refusal comes with. */
    readonly sync?: readonly object[],
  ) {
    super(message);
  }
}
