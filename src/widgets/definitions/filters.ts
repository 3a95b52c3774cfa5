/** Which of a card's widgets have their place on it now. All conditions of a widget must hold. */

import { logger } from '@/core/log/logger';
import { isWithinActiveWindow } from '@/core/time/activeWindow';
import { matchesCondition } from '@/core/util/conditions';
import { isObject } from '@/core/util/objects';
import { appIsBelowMaxVersion } from '@/core/version/compareVersions';
import { type Card, isCardHeld, stepOf } from '@/data/records/cards/card';
import { StepType } from '@/data/records/cards/cardMaster';
import type { Spot } from '@/location/spots/types';
import type { WidgetContext, WidgetDefinition } from '../types';

const log = logger('WidgetFilters');
/** Conditions reach this far into the context. */
const MAX_DEPTH = 5;

type Rule = (definition: WidgetDefinition, context: WidgetContext, country: string) => boolean;

/** Lists become objects, because conditions name elements by position: "context.acl.0". */
function withNumberedLists(value: unknown, depth = MAX_DEPTH): unknown {
  if (depth < 0 || !(Array.isArray(value) || isObject(value))) return value;
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, withNumberedLists(item, depth - 1)]));
}

function matches(show: unknown, context: WidgetContext): boolean {
  const { card, cardMaster, person } = context;
  return matchesCondition(show, { card, cardMaster, person, context: withNumberedLists(context) });
}

/**
 * Whether the person is at a spot, or on a shift, of this card's program, as far as it matters. One that names
 * no program counts for the card with which they are there.
 */
function isPresenceRight(wanted: boolean | undefined, spot: Spot | undefined, { cardMaster }: WidgetContext): boolean {
  const isPresent = spot !== undefined && (spot.businessContext?.cardMasterIds.includes(cardMaster.id) ?? true);
  return wanted === undefined || wanted === isPresent;
}

/** A condition that can't be read hides its widget, and no other. */
function holds({ key }: WidgetDefinition, condition: () => boolean): boolean {
  try {
    return condition();
  } catch (cause) {
    log.error('Unreadable condition of a widget', { key }, cause);
    return false;
  }
}

/** Whether the widget is one of the card's at all, whatever the hour and wherever the person is. */
export function isOfCard(definition: WidgetDefinition, card: Card, country: string): boolean {
  const { maxAppVersion, regions, steps } = definition;
  return (
    (regions.length === 0 || regions.includes(country)) &&
    (steps.length > 0 ? steps : [StepType.DONE]).includes(stepOf(card)) &&
    holds(definition, () => !maxAppVersion || appIsBelowMaxVersion(maxAppVersion))
  );
}

const RULES: readonly Rule[] = [
  (definition, { card }, country) => isOfCard(definition, card, country),
  (definition) => isWithinActiveWindow(definition),
  ({ show }, context) => !show || matches(show, context),
  ({ requires, key }, { acl }) => !requires.acl || acl.includes(key),
  ({ requires }, { card }) => !requires.activeMembership || isCardHeld(card),
  // Who must be on shift may be at any spot.
  ({ requires: { checkIn, clockIn } }, context) =>
    (checkIn === true && clockIn === true) || isPresenceRight(checkIn, context.spot, context),
  ({ requires: { clockIn } }, context) => isPresenceRight(clockIn, context.shift, context),
];

export const isActive = (definition: WidgetDefinition, context: WidgetContext, country: string): boolean =>
  holds(definition, () => RULES.every((rule) => rule(definition, context, country)));
