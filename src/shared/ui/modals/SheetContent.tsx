/** The content of a bottom sheet as all of them have it: a title with the way out, and below it, in groups, the rest. */

import type { ReactNode } from 'react';
import { View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useWindowSize } from '@/platform/windowSize';
import { Header, type HeaderProps } from '@/shared/ui/headers/Header';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** On lower phones the button at the end counts for more than air. */
const LOW = 600;

/** Between the groups of a sheet. */
export function useSheetGap(): number {
  const { spacing } = useTheme();
  return useWindowSize().height < LOW ? spacing.sm : spacing.lg;
}

export interface SheetHeaderProps extends Pick<HeaderProps, 'title'> {
  /** Says below the title what it is about. */
  readonly message?: string;
  /** They tell how it goes on, and whoever listens hears of each change. */
  readonly hasNews?: boolean;
  /** Null where one of the buttons below says how to leave. */
  readonly onClose: (() => void) | null;
}

export function SheetHeader({ title, message, hasNews = false, onClose }: SheetHeaderProps) {
  const { spacing } = useTheme();
  const header = (
    <Header kind="sheet" title={title} onLeave={onClose}>
      {message ? (
        <OrvikText color="secondary" style={{ paddingTop: spacing.xxs, paddingHorizontal: spacing.xl }}>
          {message}
        </OrvikText>
      ) : null}
    </Header>
  );
  if (!hasNews) return header;
  return (
    <Announced onlyChanges words={listTexts(typeof title === 'string' && title, message)}>
      {header}
    </Announced>
  );
}

interface SheetContentProps extends SheetHeaderProps {
  readonly safeAreaBottomInset: number;
  readonly children: ReactNode;
}

export function SheetContent({ safeAreaBottomInset, children, ...header }: SheetContentProps) {
  const { spacing } = useTheme();
  const gap = useSheetGap();
  return (
    <View style={{ paddingBottom: getBottomInsetPadding(safeAreaBottomInset, spacing[BOTTOM_INSET_FALLBACK]) }}>
      <SheetHeader {...header} />
      <View style={{ gap, paddingTop: gap, paddingHorizontal: spacing.xl }}>{children}</View>
    </View>
  );
}
