const TIME_LIMIT_MS = 4000;

/** Goes on as soon as the check passes, and fails when it takes too long. */
export async function until(check: () => unknown): Promise<void> {
  const deadline = performance.now() + TIME_LIMIT_MS;
  while (!check()) {
    if (performance.now() > deadline) throw new Error(`Still not so: ${check}`);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
}
