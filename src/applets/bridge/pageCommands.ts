/** Everything else that a page asks for runs as an action of its card, within what a page may do. */
import type { Asker } from '@/actions/asker';
import type { ActionResult } from '@/actions/types';
import { ACTION_VERBS, ActionObject, RemoteAction } from '@/actions/vocabulary';
import { createActionError } from '@/core/errors/actionErrors';
import { ACTION } from '@/core/errors/codes';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { PageScope } from './pageScope';
import type { PageRequest } from './protocol';

type PageResult = Pick<ActionResult, 'success'> & Partial<ActionResult>;

const refused = (code: string, message: string, details: PlainObject): PageResult => ({
  success: false,
  error: createActionError(code, message, details),
});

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
  if (name === 'web.open' && scope.context) {
    // Whoever opens the page can ask on which card that is.
    return { ...params, param: { owner: () => scope.context, ...(isObject(params.param) && params.param) } };
  }
  if (name !== 'remote.connect') return params;
  // Tells whose socket it is, whatever the page says: others' messages are not for it.
  const { instanceId: source, isOpen } = scope;
  return { ...params, options: { ...(isObject(params.options) && params.options), source, isHeard: isOpen } };
}

/** Its brand's, as far as whoever has opened it. */
export const speakerOf = ({ asker, context }: Pick<PageScope, 'asker' | 'context'>): Asker => ({
  ...asker,
  page: context?.cardMaster?.id ?? '',
});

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

  const { context, services, widgetKey } = scope;
  const { personId, cardId, cardMaster, place, spot } = context ?? {};
  const command = {
    object,
    action: verb,
    data: prepareParams(name, params, scope),
    context: {
      personId,
      cardId,
      cardMasterId: cardMaster?.id,
      placeId: place?.id,
      widgetKey,
      asker: speakerOf(scope),
    },
  };
  // The card is looked up as it is now. Where the person is, the page has been told, and its texts mean that.
  const { error, ...answer } = await services.actionService.execute(command, { place, spot });
  // What lies below a failure holds records and servers' whole replies. Of its own server's a page may know more.
  const details = name === `${ActionObject.REMOTE}.${RemoteAction.API}` ? error?.details : undefined;
  return { ...answer, ...(error && { error: { ...error, details, originalError: undefined } }) };
}
