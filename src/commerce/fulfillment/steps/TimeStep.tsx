import { useMemo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Slot } from '@/core/time/dateValues';
import { getField, getValue } from '@/core/util/objects';
import type { Place } from '@/data/records/places/place';
import { SlotPicker } from '@/forms/inputs/pickers/slots/SlotPicker';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import type { FulfillmentMethod } from '../../bag/methods';
import { FulfillmentType } from '../../vocabulary';
import type { FulfillmentChoice } from '../fulfillmentChoice';
import { availabilityOf } from './availability';
import { StepFrame, type StepProps } from './StepFrame';

type Range = NonNullable<FulfillmentChoice['scheduledRange']>;

interface TimeStepProps extends StepProps<Range> {
  readonly method: FulfillmentMethod;
  /** None for a delivery, and for a store that isn't the brand's. */
  readonly place?: Place;
  /** Of the clock where the order goes. */
  readonly timeZone?: string;
  readonly range?: Range;
}

const USUAL_DAYS = 7;
const USUAL_SLOT = 30;

const numberOf = (value: unknown): number | undefined => (typeof value === 'number' ? value : undefined);

export function TimeStep({ method, place, timeZone, range, onAnswer, ...step }: TimeStepProps) {
  const { t } = useTranslation();
  const { type, scheduleDayRange, timeslot, leadTime: usualLeadTime } = method;
  const days = numberOf(scheduleDayRange) ?? USUAL_DAYS;
  const availability = useMemo(() => availabilityOf(place, type, days), [place, type, days]);
  const settings = getValue(place, type === FulfillmentType.DELIVER ? 'deliver' : 'pickup');
  const leadTime = getField(settings, 'minFulfillTime', 'number') ?? usualLeadTime ?? 0;
  const slotDuration = getField(settings, 'timeslot', 'number') ?? numberOf(timeslot) ?? USUAL_SLOT;
  const config = useMemo(() => ({ slotDuration, leadTime }), [slotDuration, leadTime]);

  const isAhead = range?.maxTime && range.maxTime.getTime() >= Date.now();
  /** Null where nothing is free. */
  const [slot, setSlot] = useState<Slot | null | undefined>(
    range?.maxTime && isAhead ? { startTime: range.minTime, endTime: range.maxTime } : undefined,
  );
  const confirm = () => slot && onAnswer({ minTime: slot.startTime, maxTime: slot.endTime, leadTime });
  return (
    <StepFrame
      {...step}
      onAnswer={onAnswer}
      submit={{ title: t('buttons.confirm'), disabled: !slot, onPress: confirm }}
    >
      <SlotPicker
        {...{ availability, config, timeZone }}
        value={slot}
        initialDate={slot?.startTime}
        maxDays={days}
        onChange={setSlot}
      />
      {slot === null ? (
        <AnnouncedText color="secondary" style={styles.centred}>
          {t('bag.placeClosedMessage')}
        </AnnouncedText>
      ) : null}
    </StepFrame>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
