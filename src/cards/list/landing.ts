/**
 * Tells screens above the list where a card has to land: the list brings the card's row into sight
 * and measures it. Every request gets one answer, soon, and null when the row can't be shown.
 */

import { scheduleOnRN } from 'react-native-worklets';
import { getCardBorderRadius } from '@/cards/cardGeometry';
import type { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { nextFrame } from '@/core/util/timing';
import { clock } from '@/platform/clock';
import { uiThread } from '@/platform/uiThread';
import type { MorphRect } from '@/shared/ui/morph/context';
import { measureView } from '@/shared/ui/morph/measureView';
import { getMorphSourceRect, getSourceRef } from '@/shared/ui/morph/sources';

export interface LandingRequest {
  readonly cardId: string;
  /** For whoever lists cards by their categories and doesn't know this one yet. */
  readonly cardCategories?: readonly string[];
  /** In window coordinates. */
  readonly callback: (rect: MorphRect | null) => void;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_CARD_LIST_PREPARE_FOR_LANDING]: LandingRequest;
  }
}

/** What the list can do for a card that wants to land. */
export interface LandingStrip {
  /** The part of the window in which a card is seen. */
  readonly getSight: () => { readonly top: number; readonly bottom: number };
  /** Makes the list hold the card, whatever was searched for or chosen; false when it has none. */
  readonly bringIntoList: (cardId: string) => Promise<boolean>;
  readonly scrollTo: (cardId: string) => Promise<void>;
}

/** A row that was just scrolled to may take a few frames to be drawn. */
const MEASURE_WITHIN_MS = 500;
/** Without a screen that is drawn no frame ever comes. */
const ANSWER_WITHIN_MS = 1200;

/** Where the view stands that cards fly from under this id. */
export function measureSource(sourceId: string): Promise<MorphRect | null> {
  const view = getSourceRef(sourceId);
  if (!view) return Promise.resolve(null);
  return new Promise((resolve) => {
    const answer = (place: Omit<MorphRect, 'borderRadius'> | null) =>
      resolve(place && { ...place, borderRadius: getCardBorderRadius(place.width) });
    uiThread.run(() => {
      'worklet';
      scheduleOnRN(answer, measureView(view));
    });
  });
}

async function measureInSight(cardId: string, strip: LandingStrip): Promise<MorphRect | null> {
  const { top, bottom } = strip.getSight();
  const rect = await measureSource(cardId);
  return rect && rect.y + rect.height >= top && rect.y <= bottom ? rect : null;
}

const isSamePlace = (one: MorphRect | null, other: MorphRect | null): boolean =>
  Boolean(one && other && Math.abs(one.x - other.x) < 1 && Math.abs(one.y - other.y) < 1);

async function findLandingPlace(cardId: string, strip: LandingStrip): Promise<MorphRect | null> {
  if (!(await strip.bringIntoList(cardId))) return null;
  await nextFrame();
  const place = await measureInSight(cardId, strip);
  // The row that the card has left needs no scrolling, which people would see behind the flight.
  if (isSamePlace(place, getMorphSourceRect(cardId))) return place;

  await strip.scrollTo(cardId);
  const end = clock.monotonic() + MEASURE_WITHIN_MS;
  do {
    await nextFrame();
    const rect = await measureInSight(cardId, strip);
    if (rect) return rect;
  } while (clock.monotonic() < end);
  return null;
}

const log = logger('landing');

let cancelLast: () => void = () => undefined;

export async function prepareForLanding({ cardId, callback }: LandingRequest, strip: LandingStrip): Promise<void> {
  cancelLast();
  const rect = await new Promise<MorphRect | null>((resolve) => {
    cancelLast = () => resolve(null);
    setTimeout(cancelLast, ANSWER_WITHIN_MS);
    findLandingPlace(cardId, strip).then(resolve, () => resolve(null));
  });
  try {
    callback(rect);
  } catch (cause) {
    log.error('Whoever asked for a landing place failed at its answer', { cardId }, cause);
  }
}
