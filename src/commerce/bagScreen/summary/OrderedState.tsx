/**
 * What people want to know once they have ordered: when and where they get it, and what they have paid. That it went
 * well, the sheet that has closed before has shown.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CARD_ASPECT_RATIO } from '@/cards/cardGeometry';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { formatCurrencyDisplay } from '@/core/money/money';
import { formatDateTime } from '@/core/time/formatDateTime';
import { convertToTimezone } from '@/core/time/timeZone';
import { getField } from '@/core/util/objects';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding, SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Bag } from '../../bag';
import { getFulfillmentPolicy } from '../../bag/methods';
import { scheduleOf, summarize } from '../../fulfillment/summary';
import { getFulfillmentIcon, pickupTypeOf } from '../../fulfillment/types';
import { FulfillmentType } from '../../vocabulary';
import { createSectionStyles } from '../frame';
import { SectionRow } from '../SectionRow';
import { RECEIPT } from '../sections/receipt';

const MINUTE = 60_000;
/** Nobody knows it by the minute. */
const ROUND = 5 * MINUTE;
/** Of the card: on a low phone the time and the place need the room. */
const MOST_WIDTH = 240;
const SHARE_OF_HEIGHT = 0.28;

interface OrderedStateProps {
  readonly bag: Bag;
  /** Of the card that was ordered with. */
  readonly cardImage?: string;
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

export function OrderedState({ bag, cardImage, orderedAt, onOpenReceipt, onDone }: OrderedStateProps) {
  const { t, tFromData, locale } = useTranslation();
  const theme = useTheme();
  const { spacing, borderRadius } = theme;
  const window = useWindowSize();
  const { bottom } = useSafeAreaInsets();
  const frame = createSectionStyles(theme);
  const { fulfillment } = bag;
  const wording = { t, tFromData, locale, country: getHomeCountry() };
  const way = fulfillment && summarize(fulfillment, bag, wording);
  const ready = readyAt(bag, orderedAt);
  const scheduled = fulfillment && scheduleOf(fulfillment);
  const when = ready ? t('bag.readyAround', { time: formatDateTime(ready).format('LT') }) : scheduled;
  // Whoever sits at a table looks for its number.
  const isTable = !when && fulfillment?.type === FulfillmentType.DINEIN && way?.subtitle !== undefined;
  const largest = isTable ? way.title : when;
  const { short, formatted } = fulfillment?.destination ?? {};
  const address = fulfillment?.type === FulfillmentType.PICKUP ? short || formatted : undefined;
  const total = formatCurrencyDisplay(bag.totalPrice, bag.currency, locale);
  return (
    <View style={styles.fill}>
      <ScrollView {...SCROLLVIEW_PROPS} contentContainerStyle={[styles.content, { paddingBottom: spacing.md }]}>
        <View style={[styles.hero, { gap: spacing.xl, padding: spacing.xl }]}>
          {cardImage ? (
            <CachedImage
              source={{ uri: cardImage }}
              accessible={false}
              style={[
                styles.card,
                { width: Math.min(MOST_WIDTH, window.height * SHARE_OF_HEIGHT), borderRadius: borderRadius.lg },
              ]}
            />
          ) : null}
          {largest ? (
            <OrvikText size="display2" weight="bold" style={styles.when}>
              {largest}
            </OrvikText>
          ) : null}
        </View>
        <View style={[frame.container, { marginTop: 0 }]}>
          <View style={frame.content}>
            {way && fulfillment ? (
              <SectionRow
                icon={getFulfillmentIcon(fulfillment.type, pickupTypeOf(fulfillment))}
                image={fulfillment.image}
                title={isTable ? way.subtitle : way.title}
                subtitle={isTable ? undefined : way.subtitle}
                note={way.note}
                lines={[address, ...way.lines.filter((line) => line !== scheduled)]}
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
      </ScrollView>
      <OrvikButton
        size="lg"
        title={t('bag.backToShop')}
        onPress={onDone}
        style={{
          marginTop: spacing.md,
          marginHorizontal: spacing.xl,
          marginBottom: getBottomInsetPadding(bottom, spacing[BOTTOM_INSET_FALLBACK]),
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1 },
  hero: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  card: { aspectRatio: CARD_ASPECT_RATIO },
  when: { textAlign: 'center', fontVariant: ['tabular-nums'] },
});
