/** What the widgets of a card are, here and now. */
import { OS } from '@/core/device/deviceFacts';
import { translateEntity } from '@/core/i18n/translateEntity';
import { getCountry } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { isObject, type PlainObject, textsIn } from '@/core/util/objects';
import type { WidgetContext, WidgetDefinition } from '../types';
import { isActive } from './filters';
import { mergeCardWidgets, mergeWidgetTemplates } from './merge';
import { readDefinition } from './readDefinition';

const log = logger('CardDefinitions');

/** A translation of parameters names only what differs, in lists by position. */
function overlay(below: unknown, above: unknown): unknown {
  if (above === undefined) return below;
  if (Array.isArray(below) && Array.isArray(above)) {
    return Array.from({ length: Math.max(below.length, above.length) }, (_, at) => overlay(below[at], above[at]));
  }
  if (!isObject(below) || !isObject(above)) return above;
  const names = new Set([...Object.keys(below), ...Object.keys(above)]);
  return Object.fromEntries([...names].map((name) => [name, overlay(below[name], above[name])]));
}

function withLocalParam(widget: PlainObject, language?: string): PlainObject {
  const translated = translateEntity<unknown>(widget, 'param', language);
  return isObject(translated) ? { ...widget, param: overlay(widget.param, translated) } : widget;
}

/** Offers and messages that a widget of their own shows don't count on the general one, too. */
function withoutOthersKinds(definition: WidgetDefinition, all: readonly WidgetDefinition[]): WidgetDefinition {
  const { param } = definition;
  if (!param.model || param.kinds || param.excludeKinds) return definition;
  const others = all.filter((other) => other !== definition && other.param.model === param.model);
  const excludeKinds = others.flatMap((other) => textsIn(other.param.kinds));
  return excludeKinds.length > 0 ? { ...definition, param: { ...param, excludeKinds } } : definition;
}

/** A program's widgets with what a card of it says of them. */
export function readDefinitions(
  ofMaster: readonly PlainObject[],
  ofCard: readonly PlainObject[],
  cardId: string,
  country: string,
  language?: string,
): WidgetDefinition[] {
  return mergeWidgetTemplates(mergeCardWidgets(ofMaster, ofCard), { country, platform: OS }).flatMap((merged) => {
    const definition = merged.enabled === false ? undefined : readDefinition(withLocalParam(merged, language), cardId);
    if (!definition && merged.enabled !== false) log.info('Widget of an unknown kind', { kind: merged.kind });
    return definition ?? [];
  });
}

export function findDefinitions(context: WidgetContext): WidgetDefinition[] {
  const { cardId, card, cardMaster, language } = context;
  const country = getCountry();
  const ofMaster = [...cardMaster.widgets].map(toData);
  const all = readDefinitions(ofMaster, [...card.widgets].map(toData), cardId, country, language);
  const active = all.filter((definition) => isActive(definition, context, country));
  return active.map((definition) => withoutOthersKinds(definition, active));
}

const toData = (widget: object): PlainObject => ({ ...widget });
