import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Savings, type SavingsSettings } from '../bagScreen/items/Savings';
import { SectionRow } from '../bagScreen/SectionRow';
import type { SectionProps } from '../bagScreen/sections/section';
import { isTimeWindowExpired } from '../policy/obstacles';
import { editFulfillment, removeFulfillment, selectFulfillment } from './operations';
import { summarize } from './summary';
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
  const { spacing } = useTheme();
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
    if (!options) return null;
    return (
      <View style={{ padding: spacing.md, gap: spacing.md }}>
        <OrvikText weight="600" accessibilityRole="header">
          {t(options.length > 0 ? 'bag.howToGetIt' : 'bag.fulfillmentNotAvailable')}
        </OrvikText>
        <TypeSelection
          options={options}
          disabled={disabled || isBusy}
          onSelect={(option) => run(() => selectFulfillment(scene, option))()}
        />
      </View>
    );
  }
  const { title, subtitle, lines, invitation, price, feeLabel } = summarize(fulfillment, bag, {
    ...{ t, tFromData, locale },
    // Numbers from home are written as at home, wherever the person is.
    country: getHomeCountry(),
  });
  return (
    <SwipeableRow name={title} onDelete={() => removeFulfillment(scene)} enabled={!disabled}>
      <SectionRow
        icon={getFulfillmentIcon(fulfillment.type, pickupTypeOf(fulfillment))}
        image={fulfillment.image}
        {...{ title, subtitle, lines, invitation }}
        value={price}
        valueNote={feeLabel}
        warning={isTimeWindowExpired(fulfillment) ? t('bag.fulfillmentExpiredMessage') : undefined}
        disabled={disabled || isBusy}
        onPress={run(() => editFulfillment(scene, options ?? bag.fulfillments))}
      >
        {fulfillment.discount ? <Savings {...savings} item={fulfillment} /> : null}
      </SectionRow>
    </SwipeableRow>
  );
}
