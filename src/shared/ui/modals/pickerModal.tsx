/** Turns a request for a picker, as actions and forms publish it, into the picker's own settings. */
import type { FunctionComponent } from 'react';
import { logger } from '@/core/log/logger';
import { readTime } from '@/core/time/readTime';
import type { PlainObject } from '@/core/util/objects';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { convertScheduleToAvailability } from './availability';
import { ModalManager } from './ModalManager';

export interface PickerAnswer {
  readonly data?: unknown;
  readonly dismissed: boolean;
}

export interface PickerRequest extends Spoken {
  readonly pickerType?: string;
  readonly mode?: string;
  readonly value?: unknown;
  readonly options?: PickerOptions | null;
  readonly theme?: string;
  /** Settings of the picker that win over those made here. */
  readonly fieldProps?: PlainObject;
  readonly onResult?: (answer: PickerAnswer) => void;
}

type Moment = string | number | Date | null;

interface PickerOptions {
  readonly mode?: string;
  readonly min?: Moment;
  readonly max?: Moment;
  readonly minuteInterval?: number;
  readonly schedule?: unknown;
  readonly timeZone?: string;
  readonly time?: Moment;
  readonly duration?: unknown;
  readonly availability?: unknown;
  readonly timeslot?: unknown;
  readonly slotDuration?: unknown;
  readonly leadTime?: unknown;
  readonly earliest?: unknown;
  readonly disabled?: unknown;
  readonly view?: string;
  readonly showTimeRange?: boolean;
  readonly range?: number;
  readonly maxDays?: number;
  readonly initialDate?: Moment;
  readonly data?: unknown;
  readonly labelKey?: string;
  readonly valueKey?: string;
}

/** What every picker content is given, besides the settings of its type. */
export interface PickerContentProps extends PlainObject {
  readonly pickerType: string;
  readonly onConfirm: (value: unknown) => void;
  readonly onCancel: () => void;
}

const PICKER_TYPES: ReadonlyMap<string, string> = new Map([
  ['datePicker', 'date'],
  ['timePicker', 'time'],
  ['dateTimePicker', 'datetime'],
  ['durationPicker', 'duration'],
  ['slotPicker', 'slot'],
  ['data', 'dataPicker'],
]);

const log = logger('handlePickerModal');

const isGiven = <Value,>(value: Value): value is NonNullable<Value> => value !== undefined && value !== null;

const toDate = (moment?: Moment): Date | undefined => (isGiven(moment) ? new Date(readTime(moment)) : undefined);

function toPickerSettings({ pickerType = '', mode, value, theme, fieldProps, ...request }: PickerRequest) {
  const options = request.options ?? {};
  const { duration, min, max, timeslot, leadTime, schedule, timeZone } = options;
  const hasDuration = [duration, min, max].some((limit) => limit !== undefined);
  return {
    pickerType: PICKER_TYPES.get(pickerType) ?? pickerType,
    initialValue: value,
    themeOverride: theme ?? 'system',
    mode: mode ?? options.mode ?? 'wheel',
    min: toDate(min),
    max: toDate(max),
    minuteInterval: options.minuteInterval,
    schedule: schedule ?? [],
    timeZone,
    time: toDate(options.time),
    durationConfig: hasDuration ? { duration, min, max } : undefined,
    availability: options.availability ?? convertScheduleToAvailability(schedule, timeZone),
    slotConfig:
      isGiven(timeslot) || isGiven(leadTime)
        ? { slotDuration: timeslot ?? options.slotDuration, leadTime, earliest: options.earliest }
        : undefined,
    slotDisabled: options.disabled,
    view: options.view ?? 'dateTime',
    showTimeRange: options.showTimeRange,
    maxDays: options.range ?? options.maxDays,
    initialDate: toDate(options.initialDate),
    data: options.data,
    labelKey: options.labelKey ?? 'name',
    valueKey: options.valueKey ?? 'value',
    ...fieldProps,
  };
}

interface PickerSheetProps {
  readonly content: FunctionComponent<PickerContentProps>;
  readonly settings: ReturnType<typeof toPickerSettings>;
  readonly onResult: (answer: PickerAnswer) => void;
  readonly onClose: () => void;
}

/** Closes from the inside: a picker that waited for a provider has an id that nobody knows. */
function PickerSheet({ content: PickerContent, settings, onResult, onClose }: PickerSheetProps) {
  const answer = (result: PickerAnswer) => {
    onClose();
    onResult(result);
  };
  return (
    <PickerContent
      {...settings}
      onConfirm={(value) => answer({ data: value, dismissed: false })}
      onCancel={() => answer({ data: undefined, dismissed: true })}
    />
  );
}

/** The modal type "picker" over the content of the area that owns the pickers. */
export const pickerModal =
  (content: FunctionComponent<PickerContentProps>) =>
  async (request: PickerRequest): Promise<void> => {
    const { pickerType } = request;
    let isAnswered = false;
    // After a choice, the closing sheet reports a dismissal as well.
    const onResult = (answer: PickerAnswer) => {
      if (!isAnswered) request.onResult?.(answer);
      isAnswered = true;
    };
    const dismiss = () => onResult({ dismissed: true });
    if (!pickerType) {
      log.warn('Picker modal missing pickerType field');
      dismiss();
      return;
    }
    await ModalManager.showModal({
      speaker: request.speaker,
      component: PickerSheet,
      props: { content, settings: toPickerSettings(request), onResult },
      position: 'bottom',
      animationType: 'slide',
      backdropDismiss: true,
      onClose: dismiss,
    });
  };

declare module './modalTypes' {
  interface ModalRequests {
    picker: PickerRequest;
  }
}
