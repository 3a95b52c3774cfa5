/** What a code at a table or a machine says about the place. */
import { type CommandData, listIn, namesIn, recordIn, sealed, textIn } from '@/actions/command/data';
import { readSpot, spotIn } from '@/actions/command/spot';
import { translate } from '@/core/i18n/translate';
import { getText, type PlainObject } from '@/core/util/objects';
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
  ...namesIn(payload?.data, 'cardMasterIds'),
];

/** Nobody brings an order to the table of another brand. */
export function refuseOtherPrograms(payload: OrvikCodePayload | undefined, masterId: string | undefined): void {
  const programs = programsOf(payload);
  if (masterId && programs.length > 0 && !programs.includes(masterId)) throw refuse('spot.tryDifferentCode');
}

function spotOfMachine(data: CommandData | undefined): PlainObject {
  const location = recordIn(data, 'through.location');
  const machine = textIn(data, 'machineId') ?? textIn(data, 'through.context.referenceId');
  const type = textIn(location, 'type');
  return {
    placeId: textIn(location, 'placeId') ?? '',
    type: type ?? 'vending',
    position: listIn(location, 'position') ?? [],
    name: machine || type || 'Vending',
  };
}

export function spotOf(text: string, payload: OrvikCodePayload | undefined): PlainObject {
  const action = payload && `${payload.object}.${payload.action}`;
  let spot: PlainObject | undefined;
  if (!action) spot = spotIn(sealed({ spot: text }));
  else if (action === 'bag.additems') spot = spotOfMachine(payload.data);
  else if (SPOT_ACTIONS.has(action)) spot = payload.data && (spotIn(payload.data) ?? readSpot(payload.data));
  else throw refuse('spot.tryDifferentCode');
  const isComplete = ['placeId', 'type', 'name'].every((name) => getText(spot, name));
  if (!spot || !isComplete || !Array.isArray(spot.position)) throw refuse('spot.unreadableCode');
  return spot;
}
