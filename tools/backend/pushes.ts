/**
 * Plays the push service: messages for somebody go to the phones on which they are signed in. A browser that plays the
 * phone holds a line open at "/push/" and its token.
 *
 * `curl …/control -d '{"push":{"to":"mira","title":"Two for one","payload":{"fetch":[…],"nav":{…}}}}'`
 *
 * - `payload` travels under the name in `form`: "payload", "d", or "flat" for each member by itself
 * - without `title` and `body` nothing is shown; with them its `action` stays here, and the phone asks for it by an id
 * - `data` has what else the message carries; `personId` there names whom it is for, since phones change hands
 */
import { generateId } from '@/core/util/ids';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import type { Peer } from './call';
import { ApiFailure } from './http/failure';
import type { Sockets } from './http/sockets';
import type { Records } from './records';
import { worldId } from './world/ids';

/** Push services carry texts only. */
const asText = (value: unknown): string => (typeof value === 'string' ? value : JSON.stringify(value));

/** Phones show a message with these in its data, though it was sent without a text. */
const SHOWN_BY_PHONES = ['title', 'message'];

function dataOf(personId: string, { payload, form = 'payload', data, title, body }: PlainObject): PlainObject {
  const isSilent = !title && !body;
  const content = isObject(payload) && (form === 'flat' ? payload : { [asText(form)]: payload });
  const all = { personId, ...(isObject(data) && data), ...content };
  const texts = Object.entries(all).map(([name, value]) => [name, asText(value)]);
  return Object.fromEntries(texts.filter(([name = '']) => !isSilent || !SHOWN_BY_PHONES.includes(name)));
}

/** What comes with a press could come from any app on the phone, which doesn't do as it is told there. */
function withKeptAction(records: Records, order: PlainObject): PlainObject {
  const { title, body, payload } = order;
  if (!(title || body) || !isObject(payload) || !isObject(payload.action)) return order;
  const { id } = records.put({ id: generateId(), _model: 'intent', command: payload.action }, null);
  return { ...order, payload: { ...payload, action: { id } } };
}

export const pusher =
  (records: Records, sockets: Pick<Sockets, 'deliver'>): Peer['push'] =>
  (personId, given) => {
    const order = withKeptAction(records, given);
    const tokens = records
      .all('installation')
      .flatMap(({ row }) => (row.personId === personId && getText(row, 'tokens.fcm.token')) || []);
    const message = {
      id: order.id ?? generateId(),
      title: order.title,
      body: order.body,
      data: dataOf(personId, order),
    };
    for (const token of tokens) sockets.deliver(`/push/${token}`, JSON.stringify(message));
    return tokens.length > 0;
  };

export function sendPush(order: PlainObject, { push }: Peer): void {
  const to = asText(order.to);
  if (push(to, order) || push(worldId('person', to), order)) return;
  throw new ApiFailure(422, 'request_validation_error', `No phone gets pushes for ${to}`);
}
