/** Chooses, changes and drops the way in which a bag reaches the person. */
import { AppError } from '@/core/errors/appError';
import { COMMERCE } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { parseValueToDate } from '@/core/time/dateValues';
import { PhoneType } from '@/data/records/person/contact';
import { primaryOf } from '@/settings/person/contactLists';
import { getDisplayName } from '@/settings/person/names';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import type { Bag } from '../bag';
import type { FulfillmentMethod } from '../bag/methods';
import type { BagFulfillment } from '../bagRecord';
import { tellOfBagFailure } from '../bagScreen/bagFailure';
import type { BagService } from '../bagService';
import { isTimeWindowExpired } from '../policy/obstacles';
import { spotSessionToFulfillmentMethod } from '../service/fulfillments';
import { DestinationType, FulfillmentType } from '../vocabulary';
import { checkInForBag } from './checkIn';
import { tellOfClosedPlace } from './closedPlace';
import type { FulfillmentChoice } from './fulfillmentChoice';
import { FulfillmentPicker, type Known } from './picker';
import { deliveryAddressOf } from './steps/deliveryAddress';
import type { Recipient } from './steps/NoteSteps';
import { pickupTypeOf, requiresCheckIn } from './types';
import { findOptions } from './useOptions';

const log = logger('FulfillmentOperations');

interface FulfillmentScene {
  readonly bag: Bag;
  readonly bags: BagService;
  readonly cardId: string;
  readonly refresh: () => Promise<void>;
}

function personAsRecipient(): Recipient {
  const person = getPartyServices().personService.getPerson();
  if (!person) return {};
  const { givenName, familyName, alias, name, fullName, phoneList, emailList } = person;
  return {
    name: getDisplayName({ givenName, familyName, alias, nameOrder: name?.displayAs }) || fullName || undefined,
    phone: primaryOf(phoneList, PhoneType.MOBILE)?.fullNumber,
    email: emailList[0]?.address,
  };
}

function knownOf({ recipient, note, destination, scheduled }: BagFulfillment): Known {
  const [minTime, maxTime] = [scheduled?.minTime, scheduled?.maxTime].map((time) => parseValueToDate(time));
  return {
    recipient: recipient ?? personAsRecipient(),
    note,
    address: destination?.type === DestinationType.PRIVATE ? deliveryAddressOf(destination) : undefined,
    placeId: destination?.id ?? destination?.placeId,
    ...(minTime && maxTime && { range: { minTime, maxTime, leadTime: scheduled?.leadTime } }),
  };
}

/** The table stays; only what is said about it changes. */
function atSameTable({ destination, spot }: BagFulfillment, note: string | undefined): FulfillmentChoice {
  const { id, placeId, name, formatted, street, position } = destination ?? {};
  return {
    type: FulfillmentType.DINEIN,
    ...(destination && {
      location: { id: id ?? placeId ?? '', name: name ?? '', address: formatted ?? street ?? '', position },
    }),
    note,
    ...(spot?.id && { metadata: { sessionId: spot.id } }),
  };
}

/** Without a check-in of its own it is the table at which the person sits already. */
async function atCurrentTable(cardId: string, note: string | undefined): Promise<FulfillmentChoice | null> {
  const session = await getPartyServices().spotSessionManager.getActiveSession(cardId);
  if (session) return { ...spotSessionToFulfillmentMethod(session, FulfillmentType.DINEIN), note };
  await showErrorDialog({ message: translate('bag.tableCodeNeeded'), buttons: 'ok' });
  return null;
}

async function choose(
  { bag, cardId }: FulfillmentScene,
  method: FulfillmentMethod,
  current?: BagFulfillment,
): Promise<FulfillmentChoice | null> {
  const { policy, masterId } = bag;
  const { type, pickupType } = method;
  const isAtTable = type === FulfillmentType.DINEIN && current !== undefined;
  if (!isAtTable && requiresCheckIn(type, policy?.fulfillments)) {
    return checkInForBag({ type, pickupType, cardId, masterId, policy });
  }
  if (type === FulfillmentType.DIGITAL) return { type };
  if (type === FulfillmentType.VENDING) {
    await showErrorDialog({ message: translate('bag.fulfillmentNotAvailable'), buttons: 'ok' });
    return null;
  }
  const known = current ? knownOf(current) : { recipient: personAsRecipient() };
  const choice = await FulfillmentPicker.show({ bag, method, known });
  if (!choice || type !== FulfillmentType.DINEIN) return choice;
  return current ? atSameTable(current, choice.note) : atCurrentTable(cardId, choice.note);
}

async function tellOfFailure(cause: unknown): Promise<void> {
  log.warn('A fulfillment is not kept', {}, cause);
  if (!(cause instanceof AppError) || cause.code !== COMMERCE.PLACE_CLOSED) {
    await tellOfBagFailure(cause);
    return;
  }
  await tellOfClosedPlace(cause.details);
}

async function put(scene: FulfillmentScene, find: () => Promise<FulfillmentChoice | null>): Promise<void> {
  const { bag, bags, cardId, refresh } = scene;
  try {
    const choice = await find();
    if (!choice) return;
    await bags.updateFulfillment(cardId, bag.name, choice);
    await refresh();
  } catch (cause) {
    await tellOfFailure(cause);
  }
}

export const selectFulfillment = (scene: FulfillmentScene, method: FulfillmentMethod): Promise<void> =>
  put(scene, () => choose(scene, method));

/** From a button that says that a way is still to be chosen. */
export const findFulfillment = (scene: FulfillmentScene): Promise<void> =>
  put(scene, async () => {
    const options = await findOptions(scene.bag);
    if (options.length === 0)
      await showErrorDialog({ message: translate('bag.fulfillmentNotAvailable'), buttons: 'ok' });
    const method = options.length > 1 ? await FulfillmentPicker.showTypes(options) : options[0];
    return method ? choose(scene, method) : null;
  });

/** Only when: where and for whom stays as it was chosen. */
async function chooseTime({ bag, bags, cardId, refresh }: FulfillmentScene, method: FulfillmentMethod): Promise<void> {
  const { destination } = bag.fulfillment ?? {};
  try {
    const place = destination?.id ? await getPartyServices().placeService.getPlaceById(destination.id) : null;
    const known = destination ? { address: deliveryAddressOf(destination) } : {};
    const range = await FulfillmentPicker.showTime({ bag, method, known }, place ?? undefined);
    if (!range) return;
    await bags.rescheduleFulfillment(cardId, bag.name, range);
    await refresh();
  } catch (cause) {
    await tellOfFailure(cause);
  }
}

export function editFulfillment(scene: FulfillmentScene, options: readonly FulfillmentMethod[]): Promise<void> {
  const current = scene.bag.fulfillment;
  if (!current) return Promise.resolve();
  const pickupType = pickupTypeOf(current);
  const isSame = (option: FulfillmentMethod) =>
    option.type === current.type && (!pickupType || !option.pickupType || option.pickupType === pickupType);
  const method = options.find(isSame) ?? { type: current.type, pickupType };
  if (method.prescheduled && isTimeWindowExpired(current)) return chooseTime(scene, method);
  return put(scene, () => choose(scene, method, current));
}

/** Fails when the bag keeps it. */
export async function removeFulfillment({ bag, bags, cardId, refresh }: FulfillmentScene): Promise<void> {
  await bags.updateFulfillment(cardId, bag.name, null);
  await refresh();
}
