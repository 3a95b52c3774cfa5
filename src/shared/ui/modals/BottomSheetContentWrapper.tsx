/** The container that a bottom sheet's content lies in: plain, scrolling or the caller's own. */
import { BottomSheetScrollView, BottomSheetView } from '@gorhom/bottom-sheet';
import type { ComponentType, ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { BrandTheme } from '@/shared/ui/theme/ThemeProvider';

interface BottomSheetContentWrapperProps {
  readonly masterId?: string;
  readonly contentScroll: boolean;
  /** The sheet has a height of its own, which the content fills: a list in it scrolls. */
  readonly isFilled: boolean;
  /** Stands above the content. */
  readonly handleSpace?: ReactNode;
  readonly contentWrapper?: ComponentType<ViewProps>;
  readonly containerProps?: ViewProps;
  readonly children?: ReactNode;
}

export function BottomSheetContentWrapper({
  masterId,
  contentScroll,
  isFilled,
  handleSpace,
  // The library's own view is as high as what lies in it, and would let a list run out of the sheet.
  contentWrapper: OwnWrapper = isFilled && !contentScroll ? View : undefined,
  containerProps = {},
  children,
}: BottomSheetContentWrapperProps) {
  const { style, ...settings } = containerProps;
  const content = (
    <>
      {handleSpace}
      {children}
    </>
  );
  const wrapped = OwnWrapper ? (
    <OwnWrapper {...settings} style={[styles.fill, style]}>
      {content}
    </OwnWrapper>
  ) : contentScroll ? (
    <BottomSheetScrollView style={style} {...SCROLLVIEW_PROPS} {...settings}>
      {content}
    </BottomSheetScrollView>
  ) : (
    <BottomSheetView {...settings} style={style}>
      {content}
    </BottomSheetView>
  );
  return masterId ? <BrandTheme masterId={masterId}>{wrapped}</BrandTheme> : wrapped;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
