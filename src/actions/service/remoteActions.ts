/** Actions that the server keeps behind an id: a scanned code or a link holds no more than that. */

import { logger } from '@/core/log/logger';
import { readDate } from '@/core/time/readTime';
import { getText, getValue, isObject, type PlainObject } from '@/core/util/objects';
import type { Action } from '@/data/records/action';
import { call } from '@/remote/service';
import { type ActionRepositoryService, INTENT_KEY } from '../stored/actionRepository';
import { ActionAction, ActionObject } from '../vocabulary';

const MINUTE_MS = 60_000;
const DEFAULT_MINUTES = 10;

const log = logger('ActionService');

/** An action as the server describes it, in the shape of a stored one. */
export type RemoteAction = Pick<Action, 'id' | 'object' | 'action' | 'createdAt'> & PlainObject;

function describe(id: string, reply: unknown): RemoteAction {
  if (!isObject(reply)) throw new Error(`Action not found: ${id}`);
  const { data, actions, triggers, callback, minAppVersion } = reply;
  return {
    id,
    object: getText(reply, 'object') ?? ActionObject.ACTION,
    action: getText(reply, 'action') ?? ActionAction.EXECUTE,
    data,
    actions,
    triggers,
    callback,
    minAppVersion,
    startTime: readDate(reply.startTime),
    endTime: readDate(reply.endTime),
    createdAt: new Date(),
  };
}

const callIntent = (id: string, data?: PlainObject, cardId?: string): Promise<unknown> =>
  call('Actions', 'intent', { id, ...(cardId && { cardId }), data });

/** The action behind an id as it stands. */
export const fetchDefinition = async (id: string): Promise<RemoteAction> =>
  describe(id, await call('Actions', 'get', { id }));

/** What the server makes of an id now, as it came. */
export const sendIntent = async (id: string, data?: PlainObject, cardId?: string): Promise<PlainObject> => {
  const reply = await callIntent(id, data, cardId);
  return isObject(reply) ? reply : {};
};

/**
 * The action that the server makes of an id now; kept for a while, for those who scan a code twice. What it makes of
 * somebody's data as well is for them alone: a link could decide what the printed code does next.
 */
export async function fetchIntent(
  repository: Pick<ActionRepositoryService, 'create'>,
  id: string,
  data?: PlainObject,
  cardId?: string,
): Promise<RemoteAction> {
  const reply = await callIntent(id, data, cardId);
  const minutes = getValue(reply, 'ttl');
  const expiresAt = new Date(Date.now() + (typeof minutes === 'number' ? minutes : DEFAULT_MINUTES) * MINUTE_MS);
  const action = { ...describe(id, reply), expiresAt };
  if (Object.keys(data ?? {}).some((name) => name !== 'id')) return action;
  // Waited for: a scanner reads a code and hands it to whoever reads it again at once.
  await repository
    .create({ ...action, key: INTENT_KEY, purgeTime: expiresAt })
    .catch((cause: unknown) => log.warn('Background cache failed', { id }, cause));
  return action;
}
