/**
 * For a view that keeps its place, or still fades, while it counts as gone: screen readers and the
 * keyboard's focus pass over whatever is in it. Only browsers know `inert`.
 */
export const unreachable = (isGone: boolean) => ({ 'aria-hidden': isGone, inert: isGone });
