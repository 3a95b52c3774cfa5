/**
 * The border for actions: links, codes, pages, pushes and the server all name them a little
 * differently, some in the forms of earlier versions of the app. What can't run is refused here.
 */
import { filledText, getField, getValue, isGiven, isObject } from '@/core/util/objects';
import { readAsker } from '../asker';
import { readCardPath } from '../cardPath';
import { type CommandData, listIn, sealed, textIn } from '../command/data';
import { toWidget } from '../routes';
import type { ActionCommand, ActionContext } from '../types';
import { ActionObject, AppAction } from '../vocabulary';

/** What the data of an older command say about the card and the widget to be opened. */
interface Target {
  cardId?: string;
  masterId?: string;
  widgetKey?: string;
}

const firstText = (data: CommandData, ...names: readonly string[]): string | undefined =>
  names.map((name) => textIn(data, name)).find(Boolean);

function findTarget(data: CommandData): Target {
  const path = readCardPath(listIn(data, 'nav'));
  return {
    cardId: path?.cardId ?? firstText(data, 'cardId', 'id'),
    masterId: path?.masterId ?? firstText(data, 'masterId', 'cardMasterId'),
    widgetKey: path?.widgetKey ?? firstText(data, 'wkey', 'key', 'to', 'screen'),
  };
}

/** Most are ids, and texts; the server writes absent ones as null. */
function readContext(given: unknown): ActionContext | undefined {
  if (!isObject(given)) return undefined;
  const { through, pageMasterId: _earlier, ...ids } = given;
  const asker = readAsker(given);
  return {
    ...Object.fromEntries(Object.entries(ids).filter(([, value]) => typeof value === 'string')),
    ...(isObject(through) && { through }),
    ...(asker && { asker }),
  };
}

/** Null when there is nothing to run. Takes stored actions as well. */
export function normalizeActionCommand(input: object): ActionCommand | null {
  const given: Partial<Record<keyof ActionCommand, unknown>> = input;
  const shared = {
    id: filledText(given.id),
    context: readContext(given.context),
    options: {
      deferOnFailure: getValue(given.options, 'deferOnFailure') === true,
      timeout: getField(given.options, 'timeout', 'number'),
    },
    key: filledText(given.key),
    callback: given.callback,
  };
  const actions = Array.isArray(given.actions) && given.actions.length > 0 ? given.actions : undefined;
  const object = filledText(given.object);
  const action = isGiven(given.action) ? String(given.action).toLowerCase() : '';
  const written = isObject(given.data) ? given.data : undefined;
  const data = sealed(written ?? {});
  if (!object || !action || !written) {
    return actions ? { ...shared, object: object ?? '', action, data, actions } : null;
  }
  if (object === ActionObject.APP && action === AppAction.NAVTO) return { ...shared, object, action, data, actions };

  const target = findTarget(data);
  if (action === 'to' && (object === 'widget' || object === 'card')) {
    if (!target.cardId && !target.masterId) return null;
    return { ...shared, object: ActionObject.APP, action: AppAction.NAVTO, data: sealed(toWidget(target)) };
  }
  const { masterId: cardMasterId, widgetKey } = target;
  const isMasterNamed = isGiven(written.masterId) || isGiven(written.cardMasterId);
  return {
    ...shared,
    object,
    action,
    actions,
    data: sealed({
      ...written,
      ...(cardMasterId && !isMasterNamed && { cardMasterId }),
      ...(widgetKey && !isGiven(written.widgetKey) && { widgetKey }),
    }),
  };
}
