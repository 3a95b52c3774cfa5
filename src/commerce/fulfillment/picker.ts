/** Asks, sheet by sheet, how the person wants to get what is in their bag. Nothing is kept before the last one. */
import type { FunctionComponent } from 'react';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import type { Place } from '@/data/records/places/place';
import { type AnswerTo, type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import type { SheetOptions } from '@/shared/ui/modals/types';
import type { FulfillmentMethod } from '../bag/methods';
import type { BagPolicy } from '../bagPolicy';
import type { FulfillmentChoice } from '../fulfillmentChoice';
import { FulfillmentType, PickupLocationType } from '../vocabulary';
import { AddressStep } from './steps/AddressStep';
import { CStoreStep } from './steps/CStoreStep';
import type { DeliveryAddress } from './steps/deliveryAddress';
import { NoteStep, type Recipient, RecipientStep } from './steps/NoteSteps';
import { BACK, type StepProps } from './steps/StepFrame';
import { StoreStep } from './steps/StoreStep';
import { TimeStep } from './steps/TimeStep';

/** What is known already, of the person and of an earlier choice. */
export interface Known {
  readonly recipient?: Recipient;
  readonly note?: string;
  readonly address?: DeliveryAddress;
  readonly placeId?: string;
  readonly range?: FulfillmentChoice['scheduledRange'];
}

export interface PickerRequest {
  readonly method: FulfillmentMethod;
  readonly cardId: string;
  readonly masterId?: string;
  readonly policy?: BagPolicy;
  readonly known: Known;
}

interface Progress {
  readonly choice: FulfillmentChoice;
  /** The record of the chosen store, for its hours. */
  readonly place?: Place;
}

/** Null closes the whole chain. */
type Step = (request: PickerRequest, progress: Progress, hasBack: boolean) => Promise<Progress | typeof BACK | null>;

const FULL: SheetOptions = { snapPoints: ['100%'], contentScroll: true, enableDynamicSizing: false };
const LIST: SheetOptions = {
  snapPoints: ['58%', '100%'],
  enableContentPanningGesture: true,
  enableDynamicSizing: false,
  contentScroll: false,
};
const FITTING: SheetOptions = { contentScroll: true };

async function ask<Props extends StepProps<never>>(
  content: FunctionComponent<Props>,
  titleKey: TranslationKey,
  settings: Omit<Props, keyof Asking<never> | 'title'>,
  options: SheetOptions,
  note: (answer: Exclude<AnswerTo<Props>, typeof BACK>) => Progress,
): Promise<Progress | typeof BACK | null> {
  const title = translate(titleKey);
  const given = { title, ...settings } as unknown as Omit<Props, keyof Asking<never>>;
  const answer = await askInSheet(content, given, { ...options, title });
  return answer === null || answer === BACK ? answer : note(answer as Exclude<AnswerTo<Props>, typeof BACK>);
}

const askAddress: Step = ({ policy, known }, { choice }, hasBack) =>
  ask(
    AddressStep,
    'bag.steps.deliveryAddress',
    { current: known.address, countries: policy?.fulfillments?.deliver?.countries, hasBack },
    FULL,
    (address) => ({ choice: { ...choice, ...address } }),
  );

const askStore: Step = ({ method, cardId, masterId, known }, { choice }, hasBack) =>
  ask(
    StoreStep,
    method.pickupType === PickupLocationType.VENDING ? 'bag.steps.selectVending' : 'bag.steps.selectStore',
    { cardId, masterId, method, selectedId: known.placeId, hasBack },
    LIST,
    (place) => {
      const [address] = place.addressList;
      const location = { id: place.id, name: place.name ?? '', address: address?.formatted ?? address?.street ?? '' };
      return { choice: { ...choice, location }, place };
    },
  );

const askConvenienceStore: Step = ({ method, policy }, { choice }, hasBack) => {
  const ofPolicy = policy?.fulfillments?.pickup?.find(({ type }) => type === PickupLocationType.CSTORE);
  const rules = { ...ofPolicy, lookup: method.lookup ?? ofPolicy?.lookup, brands: method.brands ?? ofPolicy?.brands };
  return ask(CStoreStep, 'bag.steps.selectStore', { rules, hasBack }, FULL, (cstore) => {
    const { id, name, addressList = [] } = cstore;
    const location = { id, name, address: addressList[0]?.formatted ?? '' };
    return { choice: { ...choice, location, metadata: { ...choice.metadata, cstore } } };
  });
};

const askTime: Step = ({ method, known }, { choice, place }, hasBack) =>
  ask(
    TimeStep,
    method.type === FulfillmentType.DELIVER ? 'bag.steps.deliveryTime' : 'bag.steps.pickupTime',
    { method, place, range: known.range, hasBack },
    FITTING,
    (scheduledRange) => ({ choice: { ...choice, scheduledRange }, place }),
  );

const askRecipient: Step = ({ known }, { choice, place }, hasBack) =>
  ask(
    RecipientStep,
    'bag.steps.recipientInfo',
    { recipient: known.recipient, note: known.note, hasBack },
    FULL,
    ({ recipient, note }) => ({ choice: { ...choice, recipient, note }, place }),
  );

const askNote: Step = ({ known }, { choice }, hasBack) =>
  ask(NoteStep, 'bag.recipientSpecialInstructions', { note: known.note, hasBack }, FITTING, (note) => ({
    choice: { ...choice, note },
  }));

function stepsFor({ type, pickupType, prescheduled }: FulfillmentMethod): readonly Step[] {
  const time = prescheduled ? [askTime] : [];
  switch (type) {
    case FulfillmentType.DELIVER:
      return [askAddress, askRecipient, ...time];
    case FulfillmentType.PICKUP:
    case FulfillmentType.STORE:
      return [pickupType === PickupLocationType.CSTORE ? askConvenienceStore : askStore, ...time, askRecipient];
    case FulfillmentType.DINEIN:
      return [askNote];
    default:
      return [];
  }
}

/** Null when the person closes a sheet. */
export async function pickFulfillment(request: PickerRequest): Promise<FulfillmentChoice | null> {
  const { type, pickupType } = request.method;
  const steps = stepsFor(request.method);
  /** As it was before each step. */
  const history: Progress[] = [{ choice: { type, pickupType } }];
  while (history.length <= steps.length) {
    const progress = history.at(-1);
    const step = steps[history.length - 1];
    if (!progress || !step) break;
    const next = await step(request, progress, history.length > 1);
    if (next === null) return null;
    if (next === BACK) history.pop();
    else history.push(next);
  }
  return history.at(-1)?.choice ?? null;
}
