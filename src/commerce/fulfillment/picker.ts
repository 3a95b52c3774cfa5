/** Asks, sheet by sheet, how the person wants to get what is in their bag. Nothing is kept before the last one. */
import type { FunctionComponent } from 'react';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { type AnswerTo, type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import type { SheetOptions } from '@/shared/ui/modals/types';
import type { Bag } from '../bag';
import type { FulfillmentMethod } from '../bag/methods';
import { zoneOf } from '../service/destinations';
import { FulfillmentType, PickupLocationType } from '../vocabulary';
import type { FulfillmentChoice } from './fulfillmentChoice';
import { AddressStep } from './steps/AddressStep';
import { CStoreStep } from './steps/CStoreStep';
import type { DeliveryAddress } from './steps/deliveryAddress';
import { NoteStep, type Recipient, RecipientStep } from './steps/NoteSteps';
import { BACK, type StepProps } from './steps/StepFrame';
import { StoreStep } from './steps/StoreStep';
import { getStepTitle, type StepName } from './steps/stepInfo';
import { TimeStep } from './steps/TimeStep';
import { TypeStep } from './steps/TypeStep';

/** What is known already, of the person and of an earlier choice. */
export interface Known {
  readonly recipient?: Recipient;
  readonly note?: string;
  readonly address?: DeliveryAddress;
  readonly placeId?: string;
  readonly range?: FulfillmentChoice['scheduledRange'];
}

export interface PickerRequest {
  readonly bag: Pick<Bag, 'cardId' | 'masterId' | 'currency' | 'policy'>;
  readonly method: FulfillmentMethod;
  readonly known: Known;
  /** False where it doesn't matter who gets it. */
  readonly showRecipientForm?: boolean;
  /** The rest stays as it was chosen. */
  readonly notesOnly?: boolean;
}

interface Progress {
  readonly choice: FulfillmentChoice;
  /** The record of the chosen store, for its hours. */
  readonly place?: Place;
}

interface Question extends PickerRequest {
  /** Who steps back and comes again finds what they have entered. */
  readonly remember: (entered: Known) => void;
}

/** Null closes the whole chain. */
type Outcome<Answer> = Promise<Answer | typeof BACK | null>;
type Step = (question: Question, progress: Progress, hasBack: boolean) => Outcome<Progress>;

const FULL: SheetOptions = { snapPoints: ['100%'], contentScroll: true, enableDynamicSizing: false };
const LIST: SheetOptions = {
  snapPoints: ['58%', '100%'],
  enableContentPanningGesture: true,
  enableDynamicSizing: false,
  contentScroll: false,
};
const FITTING: SheetOptions = { contentScroll: true };

async function ask<Props extends StepProps<never>, Answer>(
  content: FunctionComponent<Props>,
  [step, method]: readonly [step: StepName, method?: FulfillmentMethod],
  settings: Omit<Props, keyof StepProps<never>> & Pick<StepProps<never>, 'hasBack'>,
  options: SheetOptions,
  note: (answer: Exclude<AnswerTo<Props>, typeof BACK>) => Answer,
): Outcome<Answer> {
  const title = translate(getStepTitle(step, method?.type, method?.pickupType));
  const given = { title, ...settings } as unknown as Omit<Props, keyof Asking<never>>;
  // The phone's way back leads where the sheet's own does: one step, and not out of all of them.
  const backAnswer = settings.hasBack ? (BACK as AnswerTo<Props>) : undefined;
  const answer = await askInSheet(content, given, { ...options, title, backAnswer });
  return answer === null || answer === BACK ? answer : note(answer as Exclude<AnswerTo<Props>, typeof BACK>);
}

const askAddress: Step = ({ bag, method, known, remember }, { choice }, hasBack) =>
  ask(
    AddressStep,
    ['details', method],
    { current: known.address, countries: bag.policy?.fulfillments?.deliver?.countries, hasBack },
    FULL,
    (address) => {
      remember({ address });
      return { choice: { ...choice, ...address } };
    },
  );

const askStore: Step = ({ bag, method, known, remember }, { choice }, hasBack) =>
  ask(StoreStep, ['details', method], { bag, method, selectedId: known.placeId, hasBack }, LIST, (place) => {
    remember({ placeId: place.id });
    const [address] = place.addressList;
    const location = { id: place.id, name: place.name ?? '', address: address?.formatted ?? address?.street ?? '' };
    return { choice: { ...choice, location }, place };
  });

const askConvenienceStore: Step = ({ bag, method }, { choice }, hasBack) => {
  const ofPolicy = bag.policy?.fulfillments?.pickup?.find(({ type }) => type === PickupLocationType.CSTORE);
  const rules = { ...ofPolicy, lookup: method.lookup ?? ofPolicy?.lookup, brands: method.brands ?? ofPolicy?.brands };
  return ask(CStoreStep, ['cstoreLookup', method], { rules, hasBack }, FULL, (cstore) => {
    const { id, name, addressList = [] } = cstore;
    const location = { id, name, address: addressList[0]?.formatted ?? '' };
    return { choice: { ...choice, location, metadata: { ...choice.metadata, cstore } } };
  });
};

const askTime: Step = async ({ bag, method, known, remember }, { choice, place }, hasBack) => {
  const stores = place ? [] : await getPartyServices().placeListService.getPlacesForCard(bag.cardId ?? '');
  const timeZone = place ? (place.locale?.timeZone ?? undefined) : zoneOf(choice, stores);
  const settings = { method, place, timeZone, range: known.range, hasBack };
  return ask(TimeStep, ['timing', method], settings, FITTING, (scheduledRange) => {
    remember({ range: scheduledRange });
    return { choice: { ...choice, scheduledRange }, place };
  });
};

const askRecipient: Step = ({ method, known, remember }, { choice, place }, hasBack) =>
  ask(
    RecipientStep,
    ['recipient', method],
    { recipient: known.recipient, note: known.note, onEntry: remember, hasBack },
    FULL,
    ({ recipient, note }) => ({ choice: { ...choice, recipient, note }, place }),
  );

const askNote: Step = ({ method, known }, { choice }, hasBack) =>
  ask(NoteStep, ['notes', method], { note: known.note, hasBack }, FITTING, (note) => ({ choice: { ...choice, note } }));

function buildStepQueue({ method, showRecipientForm = true, notesOnly = false }: PickerRequest): readonly Step[] {
  const { type, pickupType, prescheduled } = method;
  if (notesOnly) return [askNote];
  const time = prescheduled ? [askTime] : [];
  const recipient = showRecipientForm ? [askRecipient] : [];
  switch (type) {
    case FulfillmentType.DELIVER:
      return [askAddress, ...recipient, ...time];
    case FulfillmentType.PICKUP:
    case FulfillmentType.STORE:
      return [pickupType === PickupLocationType.CSTORE ? askConvenienceStore : askStore, ...time, ...recipient];
    case FulfillmentType.DINEIN:
      return [askNote];
    default:
      return [];
  }
}

/** Without a method the person chooses one of the options first. */
type Wanted = Omit<PickerRequest, 'method'> & {
  readonly method?: FulfillmentMethod;
  readonly options?: readonly FulfillmentMethod[];
};

const askType = (options: readonly FulfillmentMethod[]): Outcome<FulfillmentMethod> =>
  ask(TypeStep, ['type'], { options, hasBack: false }, FITTING, (method) => method);

export const FulfillmentPicker = {
  /** Null when the person closes the sheet. */
  async showTypes(options: readonly FulfillmentMethod[]): Promise<FulfillmentMethod | null> {
    const method = await askType(options);
    return method === BACK ? null : method;
  },

  /** Null when the person closes a sheet, and for a way that has no steps. */
  async show({ options = [], ...wanted }: Wanted): Promise<FulfillmentChoice | null> {
    const method = wanted.method ?? (await this.showTypes(options));
    if (!method) return null;
    let { known } = wanted;
    const remember = (entered: Known): void => {
      known = { ...known, ...entered };
    };
    const steps = buildStepQueue({ ...wanted, method });
    const { type, pickupType } = method;
    /** As it was before each step. */
    const history: Progress[] = [{ choice: { type, pickupType } }];
    while (history.length <= steps.length) {
      const progress = history.at(-1);
      const step = steps[history.length - 1];
      if (!progress || !step) break;
      const next = await step({ ...wanted, method, known, remember }, progress, history.length > 1);
      if (next === null) return null;
      if (next === BACK) history.pop();
      else history.push(next);
    }
    return steps.length > 0 ? (history.at(-1)?.choice ?? null) : null;
  },

  /** Another time for what is chosen already, at the place that hands it out. */
  async showTime(request: PickerRequest, place?: Place): Promise<FulfillmentChoice['scheduledRange'] | null> {
    const { type, pickupType } = request.method;
    const progress = { choice: { type, pickupType, ...request.known.address }, place };
    const answer = await askTime({ ...request, remember: () => undefined }, progress, false);
    return answer && answer !== BACK ? answer.choice.scheduledRange : null;
  },
};
