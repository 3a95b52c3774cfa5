/**
 * A list that turns under a band: what rests there is chosen. Drawn by ourselves, since neither
 * browsers nor Android have such a wheel inside a page.
 */
import { memo, type ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { edge } from '@/platform/ownColors';
import { onKeys } from '@/shared/ui/controls/keys';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ROW, useWheel, type WheelChoice } from './useWheel';

export interface WheelItem<Value> {
  readonly value: Value;
  readonly label: string;
  readonly icon?: IconDescription;
}

interface WheelProps<Value> extends WheelChoice<Value> {
  readonly items: readonly WheelItem<Value>[];
  /** What a screen reader calls it. */
  readonly name?: string;
  readonly textStyle?: StyleProp<TextStyle>;
  /** Its share of the row that several wheels stand in. */
  readonly flex?: number;
}

export const WHEEL_HEIGHT = 5 * ROW;
const EDGE = (WHEEL_HEIGHT - ROW) / 2;
const PAGE = 5;
const STEP_ACTIONS = [{ name: 'increment' }, { name: 'decrement' }] as const;

export function Wheel<Value>(props: WheelProps<Value>) {
  const { items, disabled = false, name, textStyle, flex = 1 } = props;
  const { list, chosen, under, choose, follow, scroll, hold } = useWheel(props);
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
  band: { ...edge, position: 'absolute', left: 0, right: 0, top: EDGE, height: ROW },
  disabled: { opacity: 0.5 },
});
