/**
 * A list that turns under a band: what rests there is chosen. Drawn by ourselves, since neither
 * browsers nor Android have such a wheel inside a page.
 *
 * Nothing tells on every platform when a list has come to rest, so the wheel watches for a pause
 * in its scrolling while no finger holds it.
 */
import { memo, type ReactNode, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { feel } from '@/forms/inputs/kit/touch';
import { onKeys } from '@/shared/ui/controls/keys';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface WheelItem<Value> {
  readonly value: Value;
  readonly label: string;
  readonly icon?: IconDescription;
}

interface WheelProps<Value> {
  readonly items: readonly WheelItem<Value>[];
  readonly value: Value;
  /** The wheel rests on another item. */
  readonly onChange: (value: Value) => void;
  readonly onSpinningChange?: (isSpinning: boolean) => void;
  readonly disabled?: boolean;
  /** What a screen reader calls it. */
  readonly name?: string;
  readonly textStyle?: StyleProp<TextStyle>;
  /** Its share of the row that several wheels stand in. */
  readonly flex?: number;
}

const ROW = 36;
const WHEEL_HEIGHT = 5 * ROW;
const EDGE = (WHEEL_HEIGHT - ROW) / 2;
const REST_MS = 120;
const PAGE = 5;
const STEP_ACTIONS = [{ name: 'increment' }, { name: 'decrement' }] as const;

export function Wheel<Value>({
  items,
  value,
  onChange,
  onSpinningChange,
  disabled = false,
  name,
  textStyle,
  flex = 1,
}: WheelProps<Value>) {
  const list = useRef<ScrollView>(null);
  const chosen = Math.max(
    items.findIndex((item) => item.value === value),
    0,
  );
  const [under, setUnder] = useState(chosen);
  const turn = useRef({ offset: chosen * ROW, isHeld: false, isSpinning: false, timer: undefined as Timer });
  const latest = useRef({ items, chosen, disabled, onChange, onSpinningChange });
  useLayoutEffect(() => {
    latest.current = { items, chosen, disabled, onChange, onSpinningChange };
  });
  useEffect(() => () => clearTimeout(turn.current.timer), []);

  const placeAt = useCallback((index: number, animated: boolean) => {
    list.current?.scrollTo({ y: index * ROW, animated });
  }, []);

  /** Stands where the owner says, unless it is just being turned. */
  const follow = useCallback(() => {
    const at = latest.current.chosen;
    if (turn.current.isSpinning) return;
    setUnder(at);
    turn.current.offset = at * ROW;
    placeAt(at, false);
  }, [placeAt]);
  // Other items move what is chosen, too.
  useEffect(() => {
    if (chosen < items.length) follow();
  }, [follow, chosen, items]);

  const rest = useCallback(() => {
    const { current } = turn;
    if (current.isHeld) return;
    const { items: all, chosen: before, ...owner } = latest.current;
    const index = Math.min(Math.max(Math.round(current.offset / ROW), 0), all.length - 1);
    if (Math.abs(current.offset - index * ROW) > 1) {
      placeAt(index, true);
      // Where the list can't be moved any further, this is its rest all the same.
      current.offset = index * ROW;
      current.timer = setTimeout(rest, 2 * REST_MS);
      return;
    }
    current.isSpinning = false;
    owner.onSpinningChange?.(false);
    const item = all[index];
    if (!item || index === before) return;
    owner.onChange(item.value);
    // Back to what the owner made of it, which may be what it was.
    current.timer = setTimeout(follow, REST_MS);
  }, [placeAt, follow]);

  const scroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { current } = turn;
    const { y } = nativeEvent.contentOffset;
    // Its own placing is no turning.
    if (!current.isSpinning && Math.abs(y - current.offset) <= 1) return;
    current.offset = y;
    if (!current.isSpinning) {
      current.isSpinning = true;
      onSpinningChange?.(true);
    }
    const index = Math.min(Math.max(Math.round(y / ROW), 0), items.length - 1);
    if (index !== under) {
      setUnder(index);
      feel();
    }
    clearTimeout(current.timer);
    current.timer = setTimeout(rest, REST_MS);
  };
  const hold = (isHeld: boolean) => () => {
    const { current } = turn;
    current.isHeld = isHeld;
    if (isHeld || !current.isSpinning) return;
    clearTimeout(current.timer);
    current.timer = setTimeout(rest, REST_MS);
  };

  const choose = useCallback((index: number) => {
    const { items: all, chosen: before, ...owner } = latest.current;
    const next = Math.min(Math.max(index, 0), all.length - 1);
    const item = all[next];
    if (item && next !== before && !owner.disabled) owner.onChange(item.value);
  }, []);
  const move = (distance: number) => () => choose(chosen + distance);
  return (
    <ScrollView
      ref={list}
      {...onKeys({
        ArrowUp: move(-1),
        ArrowDown: move(1),
        PageUp: move(-PAGE),
        PageDown: move(PAGE),
        Home: () => choose(0),
        End: () => choose(items.length - 1),
      })}
      accessible
      role="slider"
      tabIndex={disabled ? -1 : 0}
      aria-label={name ?? items[chosen]?.label}
      aria-disabled={disabled}
      aria-valuemin={0}
      aria-valuemax={Math.max(items.length - 1, 0)}
      aria-valuenow={chosen}
      aria-valuetext={items[chosen]?.label}
      accessibilityActions={STEP_ACTIONS}
      onAccessibilityAction={({ nativeEvent }) => move(nativeEvent.actionName === 'increment' ? 1 : -1)()}
      scrollEnabled={!disabled}
      nestedScrollEnabled
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      snapToInterval={ROW}
      decelerationRate="fast"
      contentOffset={{ x: 0, y: chosen * ROW }}
      onContentSizeChange={follow}
      onScroll={scroll}
      onTouchStart={hold(true)}
      onTouchEnd={hold(false)}
      onScrollBeginDrag={hold(true)}
      onScrollEndDrag={hold(false)}
      style={{ flex, height: WHEEL_HEIGHT }}
      contentContainerStyle={styles.content}
    >
      {items.map((item, index) => (
        <Row
          key={`${String(item.value)}-${item.label}`}
          label={item.label}
          icon={item.icon}
          index={index}
          isUnder={index === under}
          disabled={disabled}
          onPress={choose}
          textStyle={textStyle}
        />
      ))}
    </ScrollView>
  );
}

type Timer = ReturnType<typeof setTimeout> | undefined;

interface RowProps {
  readonly label: string;
  readonly icon?: IconDescription;
  readonly index: number;
  readonly isUnder: boolean;
  readonly disabled: boolean;
  readonly onPress: (index: number) => void;
  readonly textStyle?: StyleProp<TextStyle>;
}

const Row = memo(function Row({ label, icon, index, isUnder, disabled, onPress, textStyle }: RowProps) {
  const color = disabled ? 'disabled' : isUnder ? 'primary' : 'tertiary';
  return (
    <View aria-hidden style={styles.row}>
      {icon ? <OrvikIcon {...icon} color={icon.color ?? color} size={icon.size ?? 'heading1'} /> : null}
      <OrvikText
        size={isUnder ? 'heading1' : 'title2'}
        color={color}
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        onPress={disabled ? undefined : () => onPress(index)}
        style={[styles.text, textStyle]}
      >
        {label}
      </OrvikText>
    </View>
  );
});

const BAND = { light: 'rgba(0, 0, 0, 0.045)', dark: 'rgba(255, 255, 255, 0.08)' };

interface WheelRowProps {
  readonly disabled?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

/** Several wheels beside each other, with one band across. */
export function WheelRow({ disabled = false, style, children }: WheelRowProps) {
  const { mode, borderRadius } = useTheme();
  return (
    <View pointerEvents={disabled ? 'none' : 'auto'} style={[styles.wheels, disabled && styles.disabled, style]}>
      <View style={[styles.band, { backgroundColor: BAND[mode], borderRadius: borderRadius.sm }]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { paddingVertical: EDGE },
  row: { height: ROW, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  text: { flexShrink: 1, textAlign: 'center' },
  wheels: { flexDirection: 'row', height: WHEEL_HEIGHT, alignSelf: 'stretch' },
  band: { position: 'absolute', left: 0, right: 0, top: EDGE, height: ROW },
  disabled: { opacity: 0.5 },
});
