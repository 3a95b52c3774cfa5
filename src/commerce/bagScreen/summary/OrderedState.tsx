/**
 * What people want to know once they have ordered: when and where they get it, and what they have paid. That it went
 * well, the sheet that has closed before has shown.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { formatCurrencyDisplay } from '@/core/money/money';
import { formatDateTime } from '@/core/time/formatDateTime';
import { convertToTimezone } from '@/core/time/timeZone';
import { getField } from '@/core/util/objects';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Bag } from '../../bag';
import { getFulfillmentPolicy } from '../../bag/methods';
import { summarize } from '../../fulfillment/summary';
import { getFulfillmentIcon, pickupTypeOf } from '../../fulfillment/types';
import { FulfillmentType } from '../../vocabulary';
import { createSectionStyles } from '../frame';
import { SectionRow } from '../SectionRow';
import { RECEIPT } from '../sections/receipt';

const MINUTE = 60_000;
/** Nobody knows it by the minute. */
const ROUND = 5 * MINUTE;

interface OrderedStateProps {
  readonly bag: Bag;
  readonly orderedAt: Date;
  /** None before the shop has written it. */
  readonly onOpenReceipt?: () => void;
  readonly onDone: () => void;
}

/** Where nobody has chosen a time the shop says how long it takes: by the clock at the place. */
function readyAt({ fulfillment, policy }: Bag, orderedAt: Date): Date | undefined {
  if (fulfillment?.type !== FulfillmentType.PICKUP || fulfillment.scheduled) return undefined;
  const rules = getFulfillmentPolicy(policy?.fulfillments, fulfillment.type, pickupTypeOf(fulfillment));
  const minutes = getField(rules, 'leadTime', 'number');
  if (!minutes) return undefined;
  const ready = new Date(Math.ceil((orderedAt.getTime() + minutes * MINUTE) / ROUND) * ROUND);
  return convertToTimezone(ready, fulfillment.destination?.timeZone);
}

export function OrderedState({ bag, orderedAt, onOpenReceipt, onDone }: OrderedStateProps) {
  const { t, tFromData, locale } = useTranslation();
  const theme = useTheme();
  const { spacing } = theme;
  const frame = createSectionStyles(theme);
  const { fulfillment } = bag;
  const wording = { t, tFromData, locale, country: getHomeCountry() };
  const way = fulfillment && summarize(fulfillment, bag, wording);
  const ready = readyAt(bag, orderedAt);
  const { short, formatted } = fulfillment?.destination ?? {};
  const address = fulfillment?.type === FulfillmentType.PICKUP ? short || formatted : undefined;
  const total = formatCurrencyDisplay(bag.totalPrice, bag.currency, locale);
  return (
    <ScrollView {...SCROLLVIEW_PROPS} contentContainerStyle={{ paddingBottom: spacing.xl }}>
      <View style={[frame.container, { marginTop: spacing.sm }]}>
        <View style={frame.content}>
          {way && fulfillment ? (
            <SectionRow
              icon={getFulfillmentIcon(fulfillment.type, pickupTypeOf(fulfillment))}
              image={fulfillment.image}
              title={way.title}
              subtitle={way.subtitle}
              note={way.note}
              lines={[
                ready && t('bag.readyAround', { time: formatDateTime(ready).format('LT') }),
                address,
                ...way.lines,
              ]}
            />
          ) : null}
          {way ? <Divider color="secondary" style={{ marginHorizontal: spacing.md }} /> : null}
          <SectionRow
            icon={RECEIPT}
            title={t(onOpenReceipt ? 'bag.receipt' : 'bag.total')}
            lines={onOpenReceipt ? [total] : []}
            value={onOpenReceipt ? undefined : total}
            onPress={onOpenReceipt}
          />
        </View>
      </View>
      <OrvikButton title={t('bag.backToShop')} onPress={onDone} style={[styles.button, { marginTop: spacing.xl }]} />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  button: { alignSelf: 'center' },
});
