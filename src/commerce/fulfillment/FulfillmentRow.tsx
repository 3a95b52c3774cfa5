import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { createSectionStyles } from '../bagScreen/frame';
import { Savings, type SavingsSettings } from '../bagScreen/items/Savings';
import { SectionRow } from '../bagScreen/SectionRow';
import type { SectionProps } from '../bagScreen/sections/section';
import { latenessOf } from '../policy/obstacles';
import { editFulfillment, removeFulfillment, selectFulfillment } from './operations';
import { LATENESS_TEXTS, summarize } from './summary';
import { TypeSelection } from './TypeSelection';
import { getFulfillmentIcon, pickupTypeOf } from './types';
import { useFulfillmentOptions } from './useOptions';

interface FulfillmentRowProps extends SectionProps {
  readonly savings: SavingsSettings;
}

/** How the bag reaches the person, or the ways to choose from. */
export function FulfillmentRow({ savings, ...scene }: FulfillmentRowProps) {
  const { bag, disabled } = scene;
  const { t, tFromData, locale } = useTranslation();
  const frame = createSectionStyles(useTheme());
  const options = useFulfillmentOptions(bag);
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);
  const run = (work: () => Promise<void>) => async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    try {
      await work();
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  };
  const { fulfillment } = bag;
  if (!fulfillment) {
    if (!options) return <Searching />;
    if (options.length === 0) {
      return (
        <View style={frame.emptyContainer}>
          <OrvikIcon name="info" type="material" size="display1" color="secondary" />
          <OrvikText style={styles.centred}>{t('bag.fulfillmentNotAvailable')}</OrvikText>
        </View>
      );
    }
    return (
      <TypeSelection
        options={options}
        disabled={disabled || isBusy}
        onSelect={(option) => run(() => selectFulfillment(scene, option))()}
      />
    );
  }
  const { title, subtitle, lines, contact, note, invitation, price, feeLabel } = summarize(fulfillment, bag, {
    t,
    tFromData,
    locale,
    // Numbers from home are written as at home, wherever the person is.
    country: getHomeCountry(),
  });
  const lateness = latenessOf(fulfillment);
  return (
    <SwipeableRow name={title} onDelete={() => removeFulfillment(scene)} enabled={!disabled}>
      <SectionRow
        icon={getFulfillmentIcon(fulfillment.type, pickupTypeOf(fulfillment))}
        image={fulfillment.image}
        {...{ title, subtitle, note, invitation }}
        lines={[...lines, contact]}
        value={price}
        valueNote={feeLabel}
        warning={lateness && t(LATENESS_TEXTS[lateness])}
        disabled={disabled || isBusy}
        onPress={run(() => editFulfillment(scene, options ?? bag.fulfillments))}
      >
        {fulfillment.discount?.allocations.length ? <Savings {...savings} item={fulfillment} /> : null}
      </SectionRow>
    </SwipeableRow>
  );
}

/** As high as the first ways that come in its place. Usually they are there before anybody sees it. */
function Searching() {
  const { size, spacing } = useTheme();
  return (
    <Animated.View
      entering={FadeIn.delay(DURATION_FAST)}
      style={[styles.searching, { minHeight: size.m120 + spacing.xl }]}
    >
      <OrvikLoading size="sm" />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  searching: { alignItems: 'center', justifyContent: 'center' },
});
