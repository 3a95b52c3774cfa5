/** Everything else that a page asks for runs as an action of its card, within what a page may do. */
import { reachesAccounts } from '@/actions/closedCalls';
import { detachCard, detachCardMaster, detachPerson, detachPlace } from '@/actions/detach';
import type { ActionResult } from '@/actions/types';
import { ACTION_VERBS, ActionObject, InteractAction } from '@/actions/vocabulary';
import { createActionError } from '@/core/errors/actionErrors';
import { ACTION } from '@/core/errors/codes';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import type { PageScope } from './pageScope';
import type { PageRequest } from './protocol';

type PageResult = Pick<ActionResult, 'success'> & Partial<ActionResult>;

const refused = (code: string, message: string, details: PlainObject): PageResult => ({
  success: false,
  error: createActionError(code, message, details),
});

/** Said at once, also of commands that lie in commands. What placeholders hide is refused when it runs. */
function callsAccounts(value: unknown, isRemote: boolean): boolean {
  if (Array.isArray(value)) return value.some((member) => callsAccounts(member, isRemote));
  if (!isObject(value)) return false;
  const { object } = value;
  const calls = typeof object === 'string' ? object.toLowerCase() === ActionObject.REMOTE : isRemote;
  return (calls && reachesAccounts(value)) || Object.values(value).some((part) => callsAccounts(part, calls));
}

/** A placeholder may turn into any word. */
const mayBe = (value: unknown, word: string): boolean =>
  typeof value === 'string' && (value.toLowerCase() === word || value.includes('{{'));

function namesOthers({ cardMasterIds, merchantId, requires }: PlainObject, ownMasterId: string | undefined): boolean {
  const named = [cardMasterIds, isObject(requires) ? requires.cardMasterIds : undefined].flat().filter(Boolean);
  return Boolean(merchantId) || named.some((id) => id !== ownMasterId);
}

/** The page in a sheet speaks for the card below it, so no brand opens one over another's. Commands can lie in commands. */
function opensOverOthers(value: unknown, ownMasterId: string | undefined, isSheet: boolean): boolean {
  if (Array.isArray(value)) return value.some((member) => opensOverOthers(member, ownMasterId, isSheet));
  if (!isObject(value)) return false;
  const { object, action } = value;
  const opens =
    typeof object === 'string'
      ? mayBe(object, ActionObject.INTERACT) && mayBe(action, InteractAction.BOTTOMMODAL)
      : isSheet;
  return (
    (opens && namesOthers(value, ownMasterId)) ||
    Object.values(value).some((part) => opensOverOthers(part, ownMasterId, opens))
  );
}

/** What the widget's own settings add to a payment that its page asks for. */
function withPaymentDefaults(params: PlainObject, { widgetKey, widgetParam }: PageScope): PlainObject {
  const { payment } = widgetParam;
  return {
    ...(payment !== undefined && payment !== null && { payments: payment }),
    ...(widgetKey === 'booktable' && { fulfillment: { type: 'digital' } }),
    ...params,
  };
}

function prepareParams(name: string, params: PlainObject, scope: PageScope): PlainObject {
  if (name === 'pay.request') return withPaymentDefaults(params, scope);
  if (name !== 'remote.connect') return params;
  // Tells whose socket it is, whatever the page says: others' messages are not for it.
  return { ...params, options: { ...(isObject(params.options) && params.options), source: scope.instanceId } };
}

export async function runPageCommand({ action, params }: PageRequest, scope: PageScope): Promise<PageResult> {
  const name = action.toLowerCase();
  const dot = name.indexOf('.');
  const [object, verb] = [name.slice(0, Math.max(dot, 0)), name.slice(dot + 1)];
  if (!object || !verb) {
    const message = `Invalid action format: ${action}. Expected 'object.action'`;
    return refused(ACTION.ACTION_INVALID, message, { action });
  }
  if (!Object.hasOwn(ACTION_VERBS, object)) {
    return refused(ACTION.ACTION_INVALID_ACTION, `Invalid action object: ${object}`, { action, object });
  }
  if (callsAccounts(params, object === ActionObject.REMOTE)) {
    return refused(ACTION.ACTION_NO_PERMISSION, 'Pages cannot call this', { action });
  }

  const { context, services, widgetKey } = scope;
  if (
    opensOverOthers(params, context?.cardMaster.id, name === `${ActionObject.INTERACT}.${InteractAction.BOTTOMMODAL}`)
  ) {
    return refused(ACTION.ACTION_NO_PERMISSION, "Pages cannot open sheets over other brands' cards", { action });
  }
  const command = {
    object,
    action: verb,
    data: prepareParams(name, params, scope),
    context: context && {
      personId: context.personId,
      cardId: context.cardId,
      cardMasterId: context.cardMaster.id,
      placeId: getText(context.place, 'id'),
      widgetKey,
    },
  };
  // Texts of the command can name any member of these, and the page reads the answer.
  const records = context && {
    card: detachCard(context.card),
    cardMaster: detachCardMaster(context.cardMaster),
    person: detachPerson(context.person),
    place: detachPlace(context.place),
  };
  return services.actionService.execute(command, records ?? {});
}
