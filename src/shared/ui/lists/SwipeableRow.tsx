/**
 * A row that is swiped to the left to delete it: a short swipe uncovers the button, one over most of
 * the row deletes at once. The row shrinks away before its owner is told, so that the list closes
 * the gap smoothly, and grows back when the owner refuses.
 *
 * A list that uses its views again has to key the rows by their records, or the record that comes
 * next would find its row gone.
 */
import { memo, type ReactNode, type Ref, useCallback, useEffect, useImperativeHandle, useRef } from 'react';
import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Swipeable, { type SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import Animated, {
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { feel } from '@/core/events/feel';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type OpenRow, useSwipeableList } from './SwipeableList';
import { ICON_SIZE, layOutPill } from './swipeGeometry';
import { useDeparture } from './useDeparture';

export interface SwipeableRowProps {
  /** Removes the row's record. When it throws, or what it returns is rejected, the row comes back. */
  readonly onDelete: () => unknown;
  /** Tells the buttons of several rows apart for those who hear them. */
  readonly name?: string;
  readonly enabled?: boolean;
  /** Can't be swiped for now. Unlike one that was never `enabled` it is the same row afterwards, and keeps the focus. */
  readonly isInPlace?: boolean;
  readonly actionWidth?: number;
  readonly enableFullSwipeDelete?: boolean;
  /** False lets a tap on the button call `onDelete` at once, for owners who ask first. */
  readonly collapseOnDelete?: boolean;
  readonly onDeleteStart?: () => void;
  /** Set by an owner who has confirmed the deletion himself; taken back, the row comes back. */
  readonly collapsing?: boolean;
  /** In place of `onDelete` after `collapsing`. */
  readonly onCollapseComplete?: () => unknown;
  readonly rowWidth?: number;
  /** The share of the width over which a swipe deletes. */
  readonly fullSwipeThreshold?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
  readonly ref?: Ref<OpenRow>;
}

export const SwipeableRow = memo(function SwipeableRow({ enabled = true, ...props }: SwipeableRowProps) {
  return enabled ? <Row {...props} /> : props.children;
});
SwipeableRow.displayName = 'SwipeableRow';

function Row(props: Omit<SwipeableRowProps, 'enabled'>) {
  const { actionWidth = 80, enableFullSwipeDelete = true, collapseOnDelete = true, collapsing = false } = props;
  const { fullSwipeThreshold = 0.6, isInPlace = false, name, style, children, ref } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const window = useWindowSize();
  const fullSwipe = enableFullSwipeDelete
    ? (props.rowWidth ?? window.width) * fullSwipeThreshold
    : Number.POSITIVE_INFINITY;
  const list = useSwipeableList();
  const swipeable = useRef<SwipeableMethods>(null);
  /** Letting go now deletes. */
  const isArmed = useRef(false);
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  const own = useRef<OpenRow>({ close: () => swipeable.current?.close() }).current;
  useImperativeHandle(ref, () => own, [own]);

  const settle = useCallback(() => {
    isArmed.current = false;
    own.close();
  }, [own]);
  const { height, leave, comeBack, measure, shrink } = useDeparture(settle);

  const remove = useCallback(() => {
    leave(
      () => latest.current.onDelete(),
      () => latest.current.onDeleteStart?.(),
    );
  }, [leave]);

  useEffect(() => {
    if (collapsing) leave(() => (latest.current.onCollapseComplete ?? latest.current.onDelete)());
    else comeBack();
  }, [collapsing, leave, comeBack]);

  useEffect(() => {
    if (isInPlace) own.close();
  }, [isInPlace, own]);

  const handleWillOpen = () => {
    list?.registerOpen(own);
    if (isArmed.current) remove();
    else feel('impactLight');
  };
  const handleCrossing = useCallback((isBeyond: boolean) => {
    isArmed.current = isBeyond;
    if (isBeyond) feel('impactMedium');
  }, []);
  const handleAction = useGuardedCallback(() => (collapseOnDelete ? remove() : latest.current.onDelete()));

  return (
    <Animated.View onLayout={measure} style={shrink}>
      <Swipeable
        ref={swipeable}
        // Inside of what shrinks, so that margins go, too.
        containerStyle={style}
        enabled={!isInPlace}
        overshootRight={enableFullSwipeDelete}
        renderRightActions={(_progress, translation) =>
          isInPlace ? null : (
            <DeleteAction
              {...{ translation, height, actionWidth, fullSwipe }}
              onCrossing={handleCrossing}
              onPress={handleAction}
            />
          )
        }
        onSwipeableWillOpen={handleWillOpen}
      >
        {children}
      </Swipeable>
      {/* What the swipe uncovers stands before the row, and phones hide it while it is covered. This lies under the row. */}
      {isInPlace ? null : (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={listTexts(t('buttons.delete'), name)}
          onAccessibilityTap={handleAction}
          onFocus={() => swipeable.current?.openRight()}
          onBlur={own.close}
          onPress={handleAction}
          style={[styles.behind, { width: actionWidth, outlineColor: colors.text.primary }]}
        />
      )}
    </Animated.View>
  );
}

interface DeleteActionProps {
  readonly translation: SharedValue<number>;
  readonly height: SharedValue<number>;
  readonly actionWidth: number;
  readonly fullSwipe: number;
  readonly onCrossing: (isBeyond: boolean) => void;
  readonly onPress: () => void;
}

/** For fingers. */
function DeleteAction({ translation, height, actionWidth, fullSwipe, onCrossing, onPress }: DeleteActionProps) {
  const { main, contrastText } = useTheme().colors.semantic.error;
  const { fill, onFill } = toReadablePair(main, contrastText);

  useAnimatedReaction(
    () => Math.abs(translation.value) > fullSwipe,
    (isBeyond, wasBeyond) => {
      if (isBeyond !== (wasBeyond ?? false)) scheduleOnRN(onCrossing, isBeyond);
    },
  );
  const layout = useDerivedValue(() =>
    layOutPill({ distance: translation.value, rowHeight: height.value, actionWidth, fullSwipe }),
  );
  const area = useAnimatedStyle(() => ({ width: layout.value.areaWidth }));
  const pill = useAnimatedStyle(() => {
    const { width, height: diameter, inset, opacity } = layout.value;
    return { width, height: diameter, borderRadius: diameter / 2, paddingRight: inset, opacity };
  });
  const glyph = useAnimatedStyle(() => ({ transform: [{ scale: layout.value.glyphScale }] }));

  return (
    <Animated.View style={[FLEX_ROW_CENTER, styles.area, area]}>
      <Pressable aria-hidden accessible={false} tabIndex={-1} hitSlop={8} onPress={onPress}>
        <Animated.View style={[FLEX_ROW_CENTER, styles.pill, { backgroundColor: fill }, pill]}>
          <Animated.View style={glyph}>
            <OrvikIcon name="delete" type="material" size={ICON_SIZE} color={onFill} allowFontScaling={false} />
          </Animated.View>
        </Animated.View>
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  // The list cuts off a focus ring that reaches over its edge.
  behind: { position: 'absolute', top: 0, bottom: 0, right: 0, zIndex: -1, outlineOffset: -3 },
  area: { height: '100%', overflow: 'hidden' },
  pill: { overflow: 'hidden' },
});
