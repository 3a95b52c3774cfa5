/**
 * Around the screens of a navigator: each begins with the keyboard's focus, and has it again when it comes
 * back. One that can't be drawn takes no other along.
 */
import { useNavigationState } from '@react-navigation/native';
import { Activity, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useScreenFocus } from '@/platform/focusTrap';
import { hiddenScreens } from '@/platform/stackTransitions';
import { ScreenBoundary } from '@/shared/ui/errors/ScreenBoundary';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { isDrawnAhead } from './screenAhead';

/** The `documentTitle` of the navigators around them: each screen gives the page the name of its heading. */
export const UNTITLED = { enabled: false };

interface ScreenProps {
  readonly routeKey: string;
  readonly children: ReactNode;
}

/** Not the focus: that is lost to a dialog, too, which leaves the screen in sight. */
const useIsInFront = (routeKey: string): boolean =>
  useNavigationState(({ routes, index }) => routes[index]?.key === routeKey);

function ScreenInPlace({ routeKey, children }: ScreenProps) {
  const isInFront = useIsInFront(routeKey);
  const area = useScreenFocus(isInFront);
  return (
    <View ref={area} {...unreachable(!isInFront)} style={[styles.fill, !isInFront && hiddenScreens.hidden]}>
      <ScreenBoundary>{children}</ScreenBoundary>
    </View>
  );
}

function PlainScreen({ routeKey, children }: ScreenProps) {
  const isInFront = useIsInFront(routeKey);
  const isAhead = useNavigationState((state) => isDrawnAhead(state, routeKey));
  // Whatever has come over it may let it be seen.
  return (
    <View ref={useScreenFocus(isInFront)} {...unreachable(!isInFront)} pointerEvents="box-none" style={styles.fill}>
      <Activity mode={isAhead ? 'hidden' : 'visible'}>
        <ScreenBoundary>{children}</ScreenBoundary>
      </Activity>
    </View>
  );
}

interface Laid {
  readonly route: { readonly key: string };
  readonly children: ReactElement;
}

/** The `screenLayout` of a navigator whose hidden screens stay laid out (`hiddenScreens`). */
export const keepScreensInPlace = ({ route, children }: Laid): ReactElement => (
  <ScreenInPlace routeKey={route.key}>{children}</ScreenInPlace>
);

/** The `screenLayout` of one that takes them out of the layout. */
export const keepScreensFocus = ({ route, children }: Laid): ReactElement => (
  <PlainScreen routeKey={route.key}>{children}</PlainScreen>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
