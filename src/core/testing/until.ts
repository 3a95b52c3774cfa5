// Taken before a test can stop the clock: what is waited for here goes on by itself.
const nextTurn = setImmediate;

/** What waits for neither time nor the network has happened by then. */
export const settled = (): Promise<void> => new Promise((resolve) => nextTurn(resolve));

/**
 * Goes on as soon as the check passes, however busy the machine is; what never becomes so, the
 * test's own time limit ends. Time that the test drives does not move meanwhile.
 */
export async function until(check: () => unknown): Promise<void> {
  while (!check()) await settled();
}
