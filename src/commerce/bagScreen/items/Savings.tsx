/**
 * What discounts take off a line, with the marks of these discounts. A tap turns it, and all others of the bag,
 * to the price before, then to the marks alone.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { readableOnTheme } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagCurrency, DiscountApplied, DiscountShares } from '../../bagRecord';
import { getDiscountColor } from './discountColors';

const MODES = ['saved', 'original', 'tag'] as const;
export type SavingsMode = (typeof MODES)[number];

export const nextSavingsMode = (mode: SavingsMode): SavingsMode =>
  MODES[(MODES.indexOf(mode) + 1) % MODES.length] ?? MODES[0];

/** Like a drum that turns to its next side. */
const TURN_MS = 280;
const PERSPECTIVE = 1000;

interface Discounted {
  /** Before the discounts. */
  readonly price: number;
  readonly discount?: DiscountShares;
  readonly injected?: boolean;
  readonly offerMasterId?: string;
}

export interface SavingsSettings {
  readonly savingsMode: SavingsMode;
  readonly onSavingsToggle: () => void;
  readonly currency: BagCurrency;
  readonly discountsApplied: readonly DiscountApplied[];
}

interface SavingsProps extends SavingsSettings {
  readonly item: Discounted;
}

function colorsOf({ discount, injected, offerMasterId }: Discounted, applied: readonly DiscountApplied[]): string[] {
  const shares = discount?.allocations ?? [];
  if (shares.length > 0) return shares.map(({ index }) => getDiscountColor(index));
  if (!injected || !offerMasterId) return [];
  return [
    getDiscountColor(
      Math.max(
        0,
        applied.findIndex((offer) => offer.offerMasterId === offerMasterId),
      ),
    ),
  ];
}

export function Savings({ item, savingsMode, onSavingsToggle, currency, discountsApplied }: SavingsProps) {
  const { t, locale } = useTranslation();
  const { colors, size } = useTheme();
  const saved = (item.discount?.allocations ?? []).reduce((sum, { amount }) => sum + amount, 0);
  const tags = <Tags colors={colorsOf(item, discountsApplied)} />;
  const active = MODES.indexOf(savingsMode);
  const progress = useTurn(active);
  if (saved <= 0) return item.injected && item.offerMasterId ? tags : null;

  const amountOf = (amount: number) => formatCurrencyDisplay(amount, currency, locale);
  const { success } = colors.semantic;
  const faces = [
    {
      label: t('bag.savings.saved'),
      amount: amountOf(saved),
      color: 'success',
      ground: applyOpacity(success.main, 0.12),
    },
    {
      label: t('bag.savings.original'),
      amount: amountOf(item.price),
      isOver: true,
      color: 'tertiary',
      ground: colors.background.secondary,
    },
    {},
  ];
  const widest = faces[1];
  return (
    <Pressable
      accessibilityRole="button"
      // The marks alone say nothing.
      accessibilityLabel={savingsMode === 'tag' ? `${t('bag.savings.saved')} ${amountOf(saved)}` : undefined}
      accessibilityHint={t('bag.savings.change')}
      hitSlop={(size.minHeight - size.m24) / 2}
      // All of them turn together, and to their ends.
      onPress={() => progress.value === 1 && onSavingsToggle()}
    >
      <View>
        <View style={styles.unseen} {...unreachable(true)}>
          <Face tags={tags} {...widest} />
        </View>
        {faces.map((face, index) => (
          <Side key={MODES[index]} {...{ index, active, progress }} halfHeight={size.m24 / 2}>
            <Face tags={tags} {...face} />
          </Side>
        ))}
      </View>
    </Pressable>
  );
}

function useTurn(active: number): SharedValue<number> {
  const progress = useSharedValue(1);
  const before = useRef(active);
  useEffect(() => {
    if (before.current === active) return;
    before.current = active;
    progress.value = 0;
    progress.value = withTiming(1, { duration: TURN_MS });
  }, [active, progress]);
  return progress;
}

interface SideProps {
  readonly index: number;
  readonly active: number;
  readonly progress: SharedValue<number>;
  readonly halfHeight: number;
  readonly children: ReactNode;
}

function Side({ index, active, progress, halfHeight, children }: SideProps) {
  const isComing = index === active;
  const isGoing = (index + 1) % MODES.length === active;
  const style = useAnimatedStyle(() => {
    const { value } = progress;
    const angle = isComing ? -90 * (1 - value) : 90 * value;
    return {
      opacity: isComing ? value : isGoing ? 1 - value : 0,
      // About an axis behind the face.
      transform: [
        { perspective: PERSPECTIVE },
        { translateY: halfHeight * Math.sin((angle * Math.PI) / 180) * -1 },
        { rotateX: `${angle}deg` },
      ],
    };
  });
  return (
    <Animated.View style={[styles.side, style]} {...unreachable(!isComing)}>
      {children}
    </Animated.View>
  );
}

function Tags({ colors: marks }: { readonly colors: readonly string[] }) {
  const { colors } = useTheme();
  return (
    <View style={styles.row}>
      {[...new Set(marks)].map((color) => (
        <OrvikIcon key={color} name="tag" size="caption1" color={readableOnTheme(colors, color)} />
      ))}
    </View>
  );
}

interface FaceProps {
  readonly tags: ReactNode;
  readonly label?: string;
  readonly amount?: string;
  /** It is no longer the price. */
  readonly isOver?: boolean;
  readonly color?: string;
  readonly ground?: string;
}

function Face({ tags, label, amount, isOver, color, ground }: FaceProps) {
  const { spacing, borderRadius, size } = useTheme();
  return (
    <View style={[styles.row, { height: size.m24, gap: spacing.xs }]}>
      {tags}
      {label ? (
        <View style={{ backgroundColor: ground, borderRadius: borderRadius.xxs, paddingHorizontal: spacing.xxs }}>
          <OrvikText size="tip1" color={color}>
            {label}
          </OrvikText>
        </View>
      ) : null}
      {amount ? (
        <OrvikText size="caption1" weight="bold" color={color} style={[styles.figures, isOver && styles.struck]}>
          {amount}
        </OrvikText>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  unseen: { opacity: 0 },
  side: { position: 'absolute', top: 0, right: 0 },
  figures: { fontVariant: ['tabular-nums'] },
  struck: { textDecorationLine: 'line-through' },
});
