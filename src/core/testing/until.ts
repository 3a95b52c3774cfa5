// Taken before a test can stop the clock: what is waited for here goes on by itself.
const nextTurn = setImmediate;
const { now } = Date;

/** Within a test's own time limit, which would end the test but not the waiting, nor the process with it. */
const LONGEST_WAIT_MS = 50_000;

/** What waits for neither time nor the network has happened by then. */
export const settled = (): Promise<void> => new Promise((resolve) => nextTurn(resolve));

/** Goes on as soon as the check passes, however busy the machine is. Time that the test drives does not move meanwhile. */
export async function until(check: () => unknown): Promise<void> {
  const start = now();
  while (!(await check())) {
    if (now() - start > LONGEST_WAIT_MS) throw new Error(`Never became so: ${check}`);
    await settled();
  }
}
