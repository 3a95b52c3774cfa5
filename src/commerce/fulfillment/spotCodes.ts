/** What a code at a table or a machine says about the place. */
import { translate } from '@/core/i18n/translate';
import { getField, getText, getValue, isObject, type PlainObject, parseJson, textsIn } from '@/core/util/objects';
import type { OrvikCodePayload } from '@/scanning/ownCodes';

/** Why somebody can't be checked in, in their own words. */
export class CheckInRefused extends Error {
  constructor(
    message: string,
    readonly title?: string,
  ) {
    super(message);
  }
}
export const refuse = (key: 'spot.unreadableCode' | 'spot.tryDifferentCode'): CheckInRefused =>
  new CheckInRefused(translate(key), translate('spot.cannotCheckIn'));
export const failed = (message?: string): CheckInRefused =>
  new CheckInRefused(message || translate('spot.checkInFailed'));

/** The place is named by whatever a code for a table can be. */
const SPOT_ACTIONS: ReadonlySet<string> = new Set([
  'order.at',
  'location.checkin',
  'location.setspot',
  'bag.checkin',
  'engage.checkin',
]);

/** Whose cards the code is for; none where it doesn't say. */
export const programsOf = (payload: OrvikCodePayload | undefined): string[] => [
  ...(payload?.cardMasters ?? []),
  ...textsIn(getValue(payload?.data, 'cardMasterIds')),
];

/** Nobody brings an order to the table of another brand. */
export function refuseOtherPrograms(payload: OrvikCodePayload | undefined, masterId: string | undefined): void {
  const programs = programsOf(payload);
  if (masterId && programs.length > 0 && !programs.includes(masterId)) throw refuse('spot.tryDifferentCode');
}

function spotOfMachine(data: PlainObject | undefined): PlainObject {
  const location = getField(data, 'through.location', 'object');
  const machine = getText(data, 'machineId') ?? getText(data, 'through.context.referenceId');
  const type = getText(location, 'type');
  return {
    placeId: getText(location, 'placeId') ?? '',
    type: type ?? 'vending',
    position: getField(location, 'position', 'list') ?? [],
    name: machine || type || 'Vending',
  };
}

export function spotOf(text: string, payload: OrvikCodePayload | undefined): PlainObject {
  const action = payload && `${payload.object}.${payload.action}`;
  let spot: unknown;
  if (!action) spot = parseJson(text);
  else if (action === 'bag.additems') spot = spotOfMachine(payload.data);
  else if (SPOT_ACTIONS.has(action)) spot = getValue(payload.data, 'spot') ?? payload.data;
  else throw refuse('spot.tryDifferentCode');
  const isComplete = ['placeId', 'type', 'name'].every((name) => getText(spot, name));
  if (!isObject(spot) || !isComplete || !Array.isArray(spot.position)) throw refuse('spot.unreadableCode');
  return spot;
}
