/** What a page may know of its card, the person's situation and the time. */
import { detachCard, detachCardMaster } from '@/actions/detach';
import { describeMoment } from '@/core/time/describeMoment';
import { getField, isObject, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { PersonContextType } from '@/data/records/person/personInsights';
import type { Spot } from '@/location/spots/types';
import { scoresOf } from '@/settings/contexts/affinities';
import { bagNameOf, readPageBag } from '../bag/pageBag';
import type { PageScope } from './pageScope';

const findCard = async ({ context, services }: PageScope): Promise<Card | null> =>
  context ? services.cardRepository.findById(context.cardId) : null;

export async function readCard(scope: PageScope): Promise<PlainObject | null> {
  const record = await findCard(scope);
  const card = detachCard(record);
  if (!record || !card) return null;
  const toText = (time: Date | null | undefined) => time?.toISOString() ?? '';
  const [startTime, endTime] = [toText(record.startTime), toText(record.endTime)];
  return { ...card, startTime, endTime, profile: Reflect.get(card, 'formData') ?? {} };
}

export async function readCardMaster(scope: PageScope): Promise<PlainObject | null> {
  const card = await findCard(scope);
  const record = card?.masterId ? await scope.services.cardMasterRepository.findById(card.masterId) : null;
  const master = detachCardMaster(record);
  if (!master) return null;
  const { brand } = master;
  return { ...master, ...(brand && { brand: { ...brand, style: brand.style ?? { light: {}, dark: {} } } }) };
}

export function describeTime(now = new Date()) {
  return { ...describeMoment(now).time, second: now.getSeconds() };
}

export function describeDate(now = new Date()) {
  // Pages have always got the day in UTC here, beside the local one in the other fields.
  return { ...describeMoment(now).date, fullDate: now.toISOString().slice(0, 10) };
}

const describe = (spot: Spot) => ({
  placeId: spot.placeId,
  name: spot.name,
  type: spot.type,
  position: spot.position,
  distance: getField(spot, 'gpsValidation.distance', 'number'),
});

export const readSpot = ({ context }: Pick<PageScope, 'context'>) =>
  context?.spot ? { ...describe(context.spot), isCheckedIn: true } : null;

export const readShift = ({ context }: PageScope) =>
  context?.shift ? { ...describe(context.shift), isClockedIn: true } : null;

export const readBag = async ({ context, widgetParam, services }: PageScope): Promise<PlainObject | null> =>
  context ? readPageBag(services.bagService, { cardId: context.cardId, bagName: bagNameOf(widgetParam) }) : null;

/**
 * Which kinds of things the person likes, and how much they like the page's own brand. All else that is known of their
 * interests is worked out of the cards that they hold, and would tell the brand which these are.
 */
export async function readPersonContext(
  contextType: unknown,
  { context, services }: PageScope,
): Promise<PlainObject | null> {
  if (!contextType) throw new Error('contextType parameter required for getContext');
  const type = [PersonContextType.CATEGORY, PersonContextType.BRAND].find((known) => known === contextType);
  if (!type || !context?.personId) return null;
  const [latest] = await services.personRepository.getPersonContexts(context.personId, type);
  if (!isObject(latest?.contextData)) return null;
  const { affinityScores, preferences, lastInteraction, frequency } = latest.contextData;
  if (type === PersonContextType.CATEGORY) return { affinityScores, preferences, lastInteraction, frequency };
  const key = context.cardMaster.brand?.key ?? '';
  const { brandAffinities, brandInteractions } = latest.contextData;
  const [affinity, interactions] = [scoresOf(brandAffinities)[key], scoresOf(brandInteractions)[key]];
  if (affinity === undefined) return null;
  return {
    brandAffinities: { [key]: affinity },
    brandInteractions: { [key]: interactions ?? 0 },
    brandPreferences: [key],
  };
}
