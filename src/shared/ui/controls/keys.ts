/**
 * Keys for controls that are more than a button: nothing turns a wheel by the arrows. Spread it over the
 * control; without a keyboard it rests.
 */
interface KeyPress {
  readonly key?: string;
  preventDefault(): void;
}

export const onKeys = (actions: Readonly<Record<string, () => void>>) => ({
  onKeyDown(event: KeyPress): void {
    const { key = '' } = event;
    const action = Object.hasOwn(actions, key) ? actions[key] : undefined;
    if (!action) return;
    // The page would scroll.
    event.preventDefault();
    action();
  },
});
