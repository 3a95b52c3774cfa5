/** The column of sections that a bag is shown as. They share their margins, surfaces and pictures. */
import { useEffect, useRef } from 'react';
import { useBuilt } from '@/core/util/useBuilt';
import { edge } from '@/platform/ownColors';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import type { Theme } from '@/shared/ui/theme/theme';

/** Keys of theme sizes. */
export const IMAGE_WIDTH_SIZE_KEY = 'm60';
export const ITEM_IMAGE_SIZE_KEY = 'm80';

export const createSectionStyles = ({ spacing, borderRadius, colors, shadow, fontSize }: Theme) =>
  ({
    container: { marginTop: spacing.xl, marginHorizontal: spacing.xl, gap: spacing.xs },
    content: {
      ...edge,
      borderRadius: borderRadius.lg,
      backgroundColor: colors.background.grouped,
      overflow: 'hidden',
      alignItems: 'stretch',
      ...shadowStyle(shadow.tertiary),
    },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: spacing.md,
    },
    /** Stands above what it is about, in line with its text. */
    heading: { paddingHorizontal: spacing.md, paddingVertical: spacing.xs },
    title: {
      fontSize: fontSize.tip2,
      letterSpacing: 0.5,
      textTransform: 'uppercase',
      paddingVertical: spacing.xs,
      flexShrink: 1,
    },
    emptyContainer: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      padding: spacing.xl,
      gap: spacing.sm,
    },
  }) as const;

/** Points that a screen is scrolled until its title is gone. */
export const HEADER_TITLE_DISSOLVE_RANGE = 72;
export const HEADER_TITLE_LIFT_OFFSET_Y = 15;

/** The title makes room for what is read. */
export function getHeaderTitleDissolveStyle(scrollY: number): {
  readonly opacity: number;
  readonly translateY: number;
} {
  'worklet';
  const progress = Math.min(1, Math.max(0, scrollY / HEADER_TITLE_DISSOLVE_RANGE));
  return { opacity: 1 - progress, translateY: -HEADER_TITLE_LIFT_OFFSET_Y * progress };
}

/** Which rows have just joined a list that is on screen already: only they make an entrance. */
export function useNewIds(ids: readonly string[]): ReadonlySet<string> {
  const known = useRef<ReadonlySet<string> | null>(null);
  const key = ids.join('\n');
  const newIds = useBuilt([key], () => new Set(known.current ? ids.filter((id) => !known.current?.has(id)) : []));
  useEffect(() => {
    if (key) known.current = new Set(key.split('\n'));
  }, [key]);
  return newIds;
}
