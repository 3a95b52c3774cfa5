const resets: Array<() => void> = [];

/** Names what brings a stand-in back to the conditions it starts with. */
export function onReset(work: () => void): void {
  resets.push(work);
}

export function resetAll(): void {
  for (const work of resets) work();
}
