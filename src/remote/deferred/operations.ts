/** What the queue of deferred operations can do, by the names under which operations are stored. */
import { getPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import { call } from '../service';
import { getSyncEngine } from '../sync/models/models';
import { executeDeferredAction } from './handlers';

export const DEFERRED_OPERATIONS = {
  TOKEN_SYNC: 'token_sync',
  PERMISSION_SYNC: 'permission_sync',
  CAPABILITY_SYNC: 'capability_sync',
  OFFERS_REDEEM: 'offers_redeem',
  OFFERS_NOTIFIED: 'offers_notified',
  CARDS_ACCEPT: 'cards_accept',
  CARDS_DECLINE: 'cards_decline',
  CARDS_NOTIFIED: 'cards_notified',
  CARDS_UPLOAD_IMAGE: 'cards_uploadimage',
  PERSON_UPLOAD_IMAGE: 'person_uploadimage',
  PERSON_DELETE_IMAGE: 'person_deleteimage',
  REWARD_NOTIFY_STAMPS: 'reward_notify_stamps',
  MESSAGE_UPDATE: 'message_update',
  SYNC_REFETCH_ITEM: 'sync_refetch_item',
} as const;
type OperationName = (typeof DEFERRED_OPERATIONS)[keyof typeof DEFERRED_OPERATIONS];

type Run = (data: PlainObject) => Promise<unknown>;

const register = (part: PlainObject): Promise<unknown> => call('Installations', 'register', part);

const action =
  (object: string, name: string): Run =>
  (data) =>
    executeDeferredAction(object, name, data);

const registerPermissions = async (): Promise<unknown> =>
  register({ permissions: await getPartyServices().permissionRepository.describeForBackend() });

/** For a row that could not be written when it came. */
async function refetch({ modelName, itemId }: PlainObject): Promise<void> {
  const { success, appError } = await getSyncEngine().fetch(String(modelName), [String(itemId)]);
  if (!success) throw appError ?? new Error('refetch failed');
}

const RUNS: Readonly<Record<OperationName, Run>> = {
  token_sync: ({ provider, token }) =>
    register({ tokens: { [String(provider)]: { token: token || null, modifiedAt: new Date().toISOString() } } }),
  permission_sync: registerPermissions,
  capability_sync: ({ capabilities }) => register({ capabilities }),
  offers_redeem: action('offers', 'redeem'),
  offers_notified: action('offers', 'notified'),
  cards_accept: action('cards', 'accept'),
  cards_decline: action('cards', 'decline'),
  cards_notified: action('cards', 'notified'),
  cards_uploadimage: action('cards', 'uploadimage'),
  person_uploadimage: action('person', 'uploadimage'),
  person_deleteimage: action('person', 'deleteimage'),
  reward_notify_stamps: action('rewards', 'notifyStamps'),
  message_update: action('message', 'update'),
  sync_refetch_item: refetch,
};

export async function runOperation(name: string, data: PlainObject): Promise<void> {
  const run: Run | undefined = Object.hasOwn(RUNS, name) ? RUNS[name as OperationName] : undefined;
  // An operation of another version of the app: no attempt will ever know it.
  if (!run) throw Object.assign(new Error(`Unknown operation type: ${name}`), { retryable: false });
  await run(data);
}
