/** A phone tells a tap as soon as the finger leaves. */
export const clickAtTouchEnd = (): void => undefined;
