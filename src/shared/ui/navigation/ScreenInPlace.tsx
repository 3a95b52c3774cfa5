/** Around the screens of a navigator whose hidden ones stay laid out (`hiddenScreens`). */
import { useNavigationState } from '@react-navigation/native';
import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useScreenFocus } from '@/platform/focusTrap';
import { hiddenScreens } from '@/platform/stackTransitions';
import { unreachable } from '@/shared/ui/primitives/unreachable';

interface ScreenInPlaceProps {
  readonly routeKey: string;
  readonly children: ReactNode;
}

function ScreenInPlace({ routeKey, children }: ScreenInPlaceProps) {
  // Not the focus: that is lost to a dialog, too, which leaves the screen in sight.
  const isInFront = useNavigationState(({ routes, index }) => routes[index]?.key === routeKey);
  const area = useScreenFocus(isInFront);
  return (
    <View ref={area} {...unreachable(!isInFront)} style={[styles.fill, !isInFront && hiddenScreens.hidden]}>
      {children}
    </View>
  );
}

/** The navigator's `screenLayout`. */
export function keepScreensInPlace(props: {
  readonly route: { readonly key: string };
  readonly children: ReactElement;
}): ReactElement {
  return <ScreenInPlace routeKey={props.route.key}>{props.children}</ScreenInPlace>;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
