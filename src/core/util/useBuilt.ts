import { useRef } from 'react';

const sameItems = (one: readonly unknown[], other: readonly unknown[]): boolean =>
  one.length === other.length && one.every((item, index) => Object.is(item, other[index]));

/** Like useMemo, but `build` may use more than the inputs: only they decide when it runs again. */
export function useBuilt<T>(inputs: readonly unknown[], build: () => T): T {
  const kept = useRef<{ inputs: readonly unknown[]; value: T } | null>(null);
  if (!kept.current || !sameItems(kept.current.inputs, inputs)) kept.current = { inputs, value: build() };
  return kept.current.value;
}
