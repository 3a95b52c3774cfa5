/** The container that a bottom sheet's content lies in: plain, scrolling or the caller's own. */
import { BottomSheetScrollView, BottomSheetView } from '@gorhom/bottom-sheet';
import type { ComponentType, ReactNode } from 'react';
import { StyleSheet, type ViewProps } from 'react-native';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { BrandTheme } from '@/shared/ui/theme/ThemeProvider';

interface BottomSheetContentWrapperProps {
  readonly masterId?: string;
  readonly contentScroll: boolean;
  /** Stands above the content. */
  readonly handleSpace?: ReactNode;
  readonly contentWrapper?: ComponentType<ViewProps>;
  readonly containerProps?: ViewProps;
  readonly children?: ReactNode;
}

export function BottomSheetContentWrapper({
  masterId,
  contentScroll,
  handleSpace,
  contentWrapper: OwnWrapper,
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
