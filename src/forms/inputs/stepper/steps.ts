/** Values this close to a step are on it: sums of decimals are never exact. */
const TOLERANCE = 1e-9;

/** Onto the nearest of min, min + step, min + 2 × step …, and within the bounds. */
export function constrainValueToStep(
  value: number,
  min: number,
  max: number | undefined,
  step: number,
  round = Math.round,
): number {
  let next = value;
  if (step > 0) {
    const rest = Math.abs((value - min) % step);
    const isOff = rest > TOLERANCE && Math.abs(step - rest) > TOLERANCE;
    if (isOff) next = round((value - min) / step) * step + min;
  }
  if (next < min) return min;
  return max !== undefined && next > max ? max : next;
}
