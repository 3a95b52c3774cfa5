/** What a benchmark answers, and how its times are taken. */
export interface Measure {
  readonly name: string;
  /** A ratio to the yardstick where there is one, else the time itself. */
  readonly value: number;
  readonly unit: string;
  /** The value should not be above it. */
  readonly goal?: number;
  /** What was measured, for the reader: "1.2 ms, bare 1.0 ms". */
  readonly detail?: string;
}

export const milliseconds = async (work: () => unknown): Promise<number> => {
  const startedAt = performance.now();
  await work();
  return performance.now() - startedAt;
};

export const medianOf = (values: readonly number[]): number =>
  [...values].sort((one, other) => one - other)[Math.floor(values.length / 2)] ?? Number.NaN;

interface Way {
  /** Puts things back where a round starts; its time does not count. */
  readonly prepare?: () => unknown;
  readonly run: () => unknown;
}

/**
 * Compares two ways of doing the same. They take turns, so that a busy moment of the
 * machine meets both, and the median of the rounds counts.
 */
export async function compare(
  { name, goal, rounds = 15 }: { name: string; goal: number; rounds?: number },
  ours: Way,
  yardstick: Way,
): Promise<Measure> {
  const times = { ours: [] as number[], yardstick: [] as number[] };
  for (let round = 0; round < rounds; round++) {
    await yardstick.prepare?.();
    times.yardstick.push(await milliseconds(yardstick.run));
    await ours.prepare?.();
    times.ours.push(await milliseconds(ours.run));
  }
  const [own, bare] = [medianOf(times.ours), medianOf(times.yardstick)];
  return { name, goal, value: own / bare, unit: 'x', detail: `${own.toFixed(2)} ms, yardstick ${bare.toFixed(2)} ms` };
}
