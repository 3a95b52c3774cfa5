/** One line of a bag: what it is, how many, and what it costs. */

import { memo, type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { humanizeDurationMinutes } from '@/core/time/durationText';
import { getField, getText } from '@/core/util/objects';
import { StepperControls } from '@/forms/inputs/stepper/StepperControls';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagItem } from '../../bagRecord';
import type { BagPolicy } from '../../policy/bagPolicy';
import { isInjectedGift, isItemConfigurable, isItemRemovable, shouldShowQuantityControls } from '../../policy/lines';
import { getQuantityConstraints, nextQuantity } from '../../policy/quantities';
import { findAffectedValues } from '../data/availability';
import { ITEM_IMAGE_SIZE_KEY } from '../frame';
import { formatBookingSlot, formatOptionsAndBundles } from '../texts';
import { useSpringBloom } from '../useSpringBloom';
import { Savings, type SavingsSettings } from './Savings';

export interface ItemRowSettings extends SavingsSettings {
  readonly policy?: BagPolicy;
  readonly disabled: boolean;
  /** How the bag reaches the person, for what can't come that way. */
  readonly methodLabel?: string;
  readonly onUpdateQuantity: (itemId: string, quantity: number) => void;
  /** Fails when the line stays. */
  readonly onRemove: (itemId: string) => Promise<void>;
  /** Settles when the person has chosen. */
  readonly onConfigure: (item: BagItem) => Promise<void>;
}

interface ItemRowProps extends ItemRowSettings {
  readonly item: BagItem;
  readonly isNew: boolean;
  readonly isMismatched: boolean;
  /** How many there can be, as far as others decide it: the stock, the other lines. */
  readonly most?: number;
}

/** Of sixty lines a tap draws one anew, as long as what all are given stays the same objects and functions. */
export const ItemRow = memo(function ItemRow(props: ItemRowProps) {
  const { item, isNew, isMismatched, most, policy, disabled, onUpdateQuantity, onRemove, onConfigure } = props;
  const { t } = useTranslation();
  const { spacing, size, isNarrow } = useTheme();
  const entrance = useSpringBloom(isNew);
  const isSoldOut = item.status?.soldout === true;
  const isBlocked = isSoldOut || isMismatched;
  const quantity = t('bag.quantity', { count: item.quantity });
  const isCounted = shouldShowQuantityControls(item, policy) && !isBlocked;
  const isConfigurable = isItemConfigurable(item, policy) && !disabled;
  const canGo = isBlocked || isItemRemovable(policy);
  const isRemovable = canGo && !disabled;

  const limited = most === undefined ? item : { ...item, status: { ...item.status, inventory: most } };
  const limits = getQuantityConstraints(limited, policy);
  /** With the last piece the line goes, as it does when it is swiped away. */
  const isLast = item.quantity <= limits.min;
  const [isLeaving, setLeaving] = useState(false);
  const remove = async () => {
    try {
      await onRemove(item.id);
    } catch (cause) {
      setLeaving(false);
      throw cause;
    }
  };
  const step = (direction: 1 | -1) => () => onUpdateQuantity(item.id, nextQuantity(item.quantity, direction, limits));

  const startConfiguring = useGuardedCallback(() => onConfigure(limited));
  const configure = isConfigurable ? startConfiguring : undefined;
  return (
    <SwipeableRow name={item.title} onDelete={remove} collapsing={isLeaving} enabled={isRemovable}>
      <Animated.View
        testID={`item-${item.id}`}
        style={[styles.row, { padding: spacing.md, gap: spacing.md }, disabled && styles.disabled, entrance]}
      >
        {isNarrow ? null : (
          <Pressable onPress={configure} disabled={!configure} accessible={false} tabIndex={-1} aria-hidden>
            <Picture url={item.images?.[0]} isDimmed={isBlocked} />
          </Pressable>
        )}
        <View style={[styles.fill, { gap: spacing.xs }]}>
          <Facts {...props} onPress={configure} />
          <View style={[styles.controls, { minHeight: isCounted ? size.m36 : 0 }]}>
            <Savings {...props} />
            {isCounted ? (
              <StepperControls
                value={item.quantity}
                name={item.title}
                isPieces
                minusName={isLast && canGo ? t('bag.takeOut', { name: item.title }) : undefined}
                onDecrement={isLast ? () => setLeaving(true) : step(-1)}
                onIncrement={step(1)}
                decrementDisabled={disabled || (isLast && !isRemovable)}
                incrementDisabled={disabled || item.quantity >= limits.max}
                renderValue={
                  <Announced onlyChanges words={quantity}>
                    {/* Drawn anew, or a browser would not notice that its name has changed. */}
                    <View key={quantity} accessible role="img" aria-label={quantity}>
                      <OrvikText style={styles.count}>{item.quantity}</OrvikText>
                    </View>
                  </Announced>
                }
                // Its plus stands under the price.
                style={[styles.end, { marginRight: -spacing.sm }]}
              />
            ) : null}
            {isBlocked && !disabled ? (
              <OrvikButton
                variant="clear"
                size="sm"
                color="error"
                title={t('buttons.delete')}
                onPress={() => setLeaving(true)}
                style={[styles.flush, styles.end]}
              />
            ) : null}
          </View>
        </View>
      </Animated.View>
    </SwipeableRow>
  );
});

function Picture({ url, isDimmed }: { readonly url?: string; readonly isDimmed: boolean }) {
  const { size, borderRadius, colors } = useTheme();
  const side = size[ITEM_IMAGE_SIZE_KEY];
  return (
    <View
      style={[
        styles.picture,
        { width: side, height: side, borderRadius: borderRadius.md, backgroundColor: colors.background.secondary },
        isDimmed && styles.dimmed,
      ]}
    >
      <CachedImage
        source={url ? { uri: url } : undefined}
        placeholder={IMAGES.OFFER_REWARD_DEFAULT}
        resizeMode="cover"
        accessible={false}
        style={styles.filling}
      />
    </View>
  );
}

function Facts({ onPress, ...props }: ItemRowProps & { readonly onPress?: () => void }) {
  const { spacing } = useTheme();
  const facts = (
    <>
      <View style={[styles.titleLine, { columnGap: spacing.sm }]}>
        <OrvikText numberOfLines={3} weight="600" style={styles.title}>
          {props.item.title}
        </OrvikText>
        <Price {...props} />
      </View>
      <Choices item={props.item} />
      <Details {...props} />
    </>
  );
  if (!onPress) return <View style={{ gap: spacing.xxs }}>{facts}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [{ gap: spacing.xxs }, pressed && styles.pressed]}
    >
      {facts}
    </Pressable>
  );
}

function Price({ item, isMismatched, currency }: ItemRowProps): ReactNode {
  const { t, locale } = useTranslation();
  const isSoldOut = item.status?.soldout === true;
  if (isSoldOut || isMismatched) {
    return (
      <OrvikText size="caption1" weight="bold" color="error">
        {t(isSoldOut ? 'bag.soldout' : 'bag.unavailable')}
      </OrvikText>
    );
  }
  if (isInjectedGift(item)) return <OrvikIcon name="gift" color="secondary" accessibilityLabel={t('bag.priceFree')} />;
  return (
    <OrvikText weight="bold" style={styles.price}>
      {formatCurrencyDisplay(item.price - (item.discount?.amount ?? 0), currency, locale)}
    </OrvikText>
  );
}

/** What was chosen, or what of it can't be had. */
function Choices({ item }: Pick<ItemRowProps, 'item'>): ReactNode {
  const { t } = useTranslation();
  const { soldOut, low } = findAffectedValues(item);
  if (soldOut.length + low.length === 0) {
    const text = formatOptionsAndBundles(item.options, item.bundles);
    return text ? (
      <OrvikText size="caption1" color="tertiary" numberOfLines={2}>
        {text}
      </OrvikText>
    ) : null;
  }
  return (
    <>
      {soldOut.length > 0 ? (
        <OrvikText size="caption1" color="error">
          {t('bag.itemNoStock', { count: soldOut.length })}
        </OrvikText>
      ) : null}
      {low.length > 0 ? (
        <OrvikText size="caption1" color="error">
          {t('bag.itemLowStock', { count: low.length })}
        </OrvikText>
      ) : null}
    </>
  );
}

function Details({ item, isMismatched, methodLabel }: ItemRowProps): ReactNode {
  const { t } = useTranslation();
  const { metadata = {}, status, unitPriceMeasure } = item;
  const left = status?.soldout ? 0 : (status?.inventory ?? 0);
  const booking = formatBookingSlot(metadata.bookingStart, metadata.bookingEnd);
  const minutes = getText(unitPriceMeasure, 'unit') === 'day' ? undefined : getField(metadata, 'duration', 'number');
  const admits = getField(metadata, 'admissionCount', 'number') ?? 0;
  const line = [admits > 0 && t('bag.itemAdmits', { count: admits }), minutes && humanizeDurationMinutes(minutes, t)];
  const lines: ReadonlyArray<readonly [text: string | undefined, color: string]> = [
    [left > 0 && !isMismatched ? t('bag.itemLeft', { count: left }) : undefined, 'warning'],
    [isMismatched && methodLabel ? t('bag.itemFulfillmentMismatch', { method: methodLabel }) : undefined, 'error'],
    [booking, 'secondary'],
    [line.filter(Boolean).join(' · ') || undefined, 'secondary'],
  ];
  return lines.map(([text, color]) =>
    text ? (
      <OrvikText key={text} size="caption1" color={color}>
        {text}
      </OrvikText>
    ) : null,
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  fill: { flex: 1 },
  disabled: { opacity: 0.5 },
  pressed: { opacity: 0.7 },
  dimmed: { opacity: 0.3 },
  picture: { overflow: 'hidden' },
  filling: { width: '100%', height: '100%' },
  /** As wide as two figures: from 9 to 10 the minus stays where it is. */
  count: { minWidth: 24, textAlign: 'center', fontVariant: ['tabular-nums'] },
  // High prices take a line of their own.
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start' },
  title: { flexGrow: 1, flexShrink: 1, flexBasis: '50%', minWidth: 0 },
  // On a narrow phone the savings take the next line.
  controls: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  /** Its words stand under the others. */
  flush: { paddingHorizontal: 0 },
  end: { marginLeft: 'auto' },
  price: { marginLeft: 'auto', fontVariant: ['tabular-nums'] },
});
